/*
 * Checks what `layerTitle` calls a layer, given its dataset, datasource, caption and theme fields.
 * The store is filled before the tests run, because a title also depends on the other layers:
 * Wells is in two datasources and gets its own in brackets, Roads does without.
 */
import { expect, test } from 'vitest'
import { DatasetType, type LayerRecord } from '@/bridge/EngineBridge'
import { store } from '@/store'
import { GET_LAYERS } from '@/store/slices/layers'
import { GLOBAL } from '@/utils/GLOBAL'
import { layerTitle } from './layerTitle'

/**
 * The number of a repeated layer belongs to its name, not to its dataset: "Wells#1@Field" gives
 * Wells and Field. In "Visit@Label_anna#_12" the # comes after the @, so the datasource keeps it.
 */
const layerOf = (name: string, caption = name, themeFields?: string[]) => {
  const [datasetName, datasourceAlias] = name.replace(/#\d@/, '@').split('@')
  return { name, caption, datasetName, datasourceAlias, themeFields, type: DatasetType.CAD } as LayerRecord
}
const layers = [
  ...['Wells@Field', 'Wells#1@Field', 'Wells@Valley', 'Blocks@Tovela_1'].map((name) => layerOf(name)),
  layerOf('lamps_2026@Valley', 'Lamps'),
]
store.dispatch(GET_LAYERS({ layers }))

// With an undefined caption `layerOf` uses the name, which stands for a layer that nobody has
// named. "Lamps@Field" needs its datasource because another layer, lamps_2026, has the caption
// Lamps.
test.each([
  ['Default_Tagging@Label_Customer#', undefined, 'My Marks'],
  ['Default_Tagging@Label_Customer#_1', undefined, 'My Marks (1)'],
  ['Default_Tagging@Label_anna#', undefined, 'My Marks (anna)'],
  ['Visit@Label_anna#_12', undefined, 'Visit (anna 12)'],
  ['Visit@Label_anna#_12', 'Harbour', 'Harbour'],
  ['Visit@Label_anna#_12', '\u3000', 'No name'],
  ['Roads@Field_1', undefined, 'Roads'],
  ['Wells@Field', undefined, 'Wells (Field)'],
  ['Wells#1@Field', undefined, 'Wells (Field 1)'],
  ['Wells@Valley', undefined, 'Wells (Valley)'],
  ['Lamps@Field', undefined, 'Lamps (Field)'],
  // It is also what a file and a layer of a new map are called.
  ['Wells@حقل', undefined, 'Wells (حقل)'],
  ['marker_5_1@Pegs_collection', undefined, 'marker_5_1'],
  ['Standard@OpenStreetMaps', undefined, 'OpenStreetMap'],
  ['vec#1@tianditu', 'vec@tianditu', 'Tianditu'],
  ['PlotEdit_Tovela@Tovela_plotting', undefined, 'Plot Symbols'],
  ['Points@Pegs_collection', undefined, 'Points'],
  ['Blocks#7@Tovela_1', undefined, 'Blocks, population', ['population']],
  ['Blocks#7@Tovela_1', 'People', 'People', ['population']],
])('%s, named %s, is told from others as "%s"', (name, caption, title, themeFields?: string[]) => {
  GLOBAL.language = 'EN'
  expect(layerTitle(layerOf(name, caption, themeFields))).toBe(title)
})

// The language is still the EN that the cases above have set.
test("a layer that nobody has named isn't called after the new alias of its data", () => {
  const [datasetName, datasourceAlias] = ['PlotEdit_Drill', 'Drill_plotting_1']
  // The name keeps the old alias, Drill_plotting, and the caption has the new one,
  // Drill_plotting_1. Comparing the caption with the name alone would take it for a name that a
  // user gave.
  const layer = { name: 'PlotEdit_Drill@Drill_plotting', caption: `${datasetName}@${datasourceAlias}` }
  expect(layerTitle({ ...layer, datasetName, datasourceAlias })).toBe('Plot Symbols')
})
