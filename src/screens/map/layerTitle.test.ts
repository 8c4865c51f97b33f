import { expect, test } from 'vitest'
import { DatasetType } from '@/bridge/EngineBridge'
import { GLOBAL } from '@/utils/GLOBAL'
import { layerTitle } from './layerTitle'

test.each([
  ['Default_Tagging@Label_Customer#', undefined, 'My Marks'],
  ['Default_Tagging@Label_Customer#_1', undefined, 'My Marks (1)'],
  ['Default_Tagging@Label_anna#', undefined, 'My Marks (anna)'],
  ['Visit@Label_anna#_12', undefined, 'Visit (anna 12)'],
  ['Visit@Label_anna#_12', 'Harbour', 'Harbour'],
  ['Visit@Label_anna#_12', '\u3000', 'No name'],
  ['Roads@Field_1', undefined, 'Roads@Field_1'],
  ['PlotEdit_Tovela@Tovela_plotting', undefined, 'Plot Symbols'],
  ['Points@Pegs_collection', undefined, 'Points'],
  ['Blocks#7@Tovela_1', undefined, 'Blocks, population', ['population']],
  ['Blocks#7@Tovela_1', 'People', 'People', ['population']],
])('%s, named %s, is told from others as "%s"', (name, caption, title, themeFields?: string[]) => {
  GLOBAL.language = 'EN'
  const [datasetName, datasourceAlias] = name.replace(/#\d@/, '@').split('@')
  const layer = { name, caption, datasetName, datasourceAlias, themeFields, type: DatasetType.CAD }
  expect(layerTitle(layer)).toBe(title)
})
