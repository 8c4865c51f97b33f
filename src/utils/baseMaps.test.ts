/*
 * Switches and recognises base maps against a fake engine whose map is one list of layers.
 * `beforeEach` refills the list, a test names what shall fail, and `OpenData` reads and changes
 * the list through the faked calls. The names given to `setBaseMap` outlast their test, as nothing
 * resets them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DatasetType } from '@/bridge/EngineBridge'
import { fakeService } from '@/bridge/fakeService'
import { ConstOnline } from '@/constants/ConstOnline'
import { GLOBAL } from '@/utils/GLOBAL'
import { isBaseLayer, OpenData, setBaseMap } from './baseMaps'

const layer = (dataset: string, alias: string, path = `${dataset}@${alias}`) => ({
  name: path,
  caption: path,
  path,
  datasourceAlias: alias,
  type: DatasetType.IMAGE,
})

let layers: ReturnType<typeof layer>[]
/**
 * An alias alone can't be reached; an alias with an index, as in "GoogleMaps 0", answers but won't
 * open there.
 */
let refused: string[]
let closed: unknown[][]
beforeEach(() => {
  layers = [layer('Photo', 'Survey'), layer('cva', 'tiandituCN'), layer('vec', 'tianditu')]
  refused = []
  vi.spyOn(console, 'warn').mockReturnValue()
  closed = fakeService('ODatasource')
  fakeService('OMap', {
    // Hands out a copy, because `OpenData` finds the new layers by comparing with its first
    // answer, which must not grow along.
    getLayersByType: () => [...layers],
    isDatasourceOpen: ({ alias }: { alias: string }) => !refused.includes(alias),
    openDatasourceWithIndex({ alias }: { alias: string }, index: number) {
      if (refused.includes(`${alias} ${index}`)) return false
      const isTwice = layers.some(({ datasourceAlias }) => datasourceAlias === alias)
      layers.push(layer(isTwice ? 'vec#1' : 'vec', alias))
      return true
    },
    removeLayer(path: string) {
      layers = layers.filter((each) => each.path !== path)
      return true
    },
    renameLayer(path: string, caption: string) {
      layers = layers.map((each) => (each.path === path ? { ...each, caption } : each))
    },
  })
})

const captions = () => layers.map(({ caption }) => caption)

test('the new base map lies at the bottom, its words above it, and the old one is gone', async () => {
  const done = vi.fn()
  expect(await OpenData([ConstOnline.tiandituEN, ConstOnline.tianditu], 0, done)).toBe(true)
  // The second source arrives as "vec#1@tianditu" while the old "vec@tianditu" is still there, and
  // gets the plain caption afterwards.
  expect(captions()).toEqual(['Photo@Survey', 'vec@tiandituEN', 'vec@tianditu'])
  // Old and new map share tianditu, so its datasource must stay open.
  expect(closed).toEqual([['closeDatasourceByAlias', 'tiandituCN']])
  expect(GLOBAL.BaseMapSize).toBe(2)
  expect(done).toHaveBeenCalledOnce()
})

test.each([
  ['can not be reached', ['GoogleMaps']],
  ['opens only in part', ['GoogleMaps 0']],
])('a base map that %s leaves the old one where it is', async (_, failing) => {
  // In the second case the OSM layer is already in when Google is refused, and has to be taken out
  // again.
  refused = failing
  const before = [...layers]
  expect(await OpenData([ConstOnline.OSM, ConstOnline.Google], 0)).toBe(false)
  expect(layers).toEqual(before)
})

test('only layers of exactly these names are base maps', () => {
  setBaseMap(['Harbour@Mine', ''])
  const named = ['roadmap@GoogleMaps', 'VEC#2@tianditu', 'Harbour@Mine', 'MyBaseMap2020', 'Photo@Survey']
  expect(named.map((name) => isBaseLayer({ name, type: DatasetType.IMAGE }))).toEqual([
    true,
    true,
    true,
    false,
    false,
  ])
  expect(isBaseLayer({ name: 'roadmap@GoogleMaps', type: DatasetType.POINT })).toBe(false)
})
