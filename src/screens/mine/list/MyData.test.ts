/*
 * Checks what data are called on the screen and what a file made from them is called, with the
 * engine's lookup of symbols replaced by fixed answers.
 */
import { expect, test, vi } from 'vitest'
import { GLOBAL } from '@/utils/GLOBAL'
import { captionOf, fileTitleOf, type MyDataItem } from './MyData'

// The rest of the bridge stays real. Symbol 200 is the second of its name, hence "Manhole 2".
vi.mock(import('@/bridge/EngineBridge'), async (original) => ({
  ...(await original()),
  findSymbol: ((_: string, id: number) => ({
    id,
    name: id === 5 ? 'Mapping control point' : 'Manhole',
  })) as never,
  placeAmongNamesakes: (_, { id }) => (id === 200 ? 2 : 1),
}))

/**
 * The datasource matters: in `Field` the same `marker_5` keeps its plain name.
 */
const collected = { datasetName: 'marker_5', datasourceName: 'Survey_collection' }

// A single name on maps becomes the file's; with two there is no telling which, so the caption is
// used.
test.each<[MyDataItem, caption: string, file: string]>([
  [collected, 'Mapping control point', 'Mapping control point'],
  [{ ...collected, datasetName: 'marker_5_1' }, 'Mapping control point (1)', 'Mapping control point (1)'],
  [{ ...collected, datasetName: 'marker_39' }, 'Manhole', 'Manhole'],
  [{ ...collected, datasetName: 'marker_200_1' }, 'Manhole 2 (1)', 'Manhole 2 (1)'],
  [{ ...collected, namesOnMaps: ['Pegs'] }, 'Mapping control point', 'Pegs'],
  [{ ...collected, namesOnMaps: ['Pegs', 'Stakes'] }, 'Mapping control point', 'Mapping control point'],
  [{ datasetName: 'marker_5', datasourceName: 'Field' }, 'marker_5', 'marker_5'],
  [{ name: 'Label_anna#.pqb' }, 'My Marks (anna)', 'Label_anna#'],
])('%j is called %s, and a file with it %s', (item, caption, file) => {
  GLOBAL.language = 'EN'
  expect([captionOf(item), fileTitleOf(item)]).toEqual([caption, file])
})
