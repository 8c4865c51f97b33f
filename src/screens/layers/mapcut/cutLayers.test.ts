/*
 * Checks how a layer of the map becomes a layer to cut and then an order for the engine, with
 * settings made for several layers at once, and which caption the user's marks get.
 */
import { expect, test } from 'vitest'
import { DatasetType, type LayerRecord } from '@/bridge/EngineBridge'
import { clipLayer, toCut, withSetting } from './cutLayers'

/**
 * Each value differs from what `toCut` sets wherever the option can be changed, so a setting that
 * isn't applied shows up.
 */
const all = { inRangeStatus: false, eraseStatus: true, exactCutStatus: true, target: 'West' }

// `IsExactClip` is expected for the grid and the terrain alone: for text and line the option is
// fixed, and `clipLayer` then leaves the key out.
test.each([
  ['grid', DatasetType.GRID, { IsErase: false, IsExactClip: true }],
  ['terrain', DatasetType.DEM, { IsErase: false, IsExactClip: true }],
  ['text', DatasetType.TEXT, { IsErase: false }],
  ['line', DatasetType.LINE, { IsErase: true }],
])('of what is set for all, a %s takes what it can', (_, type, taken) => {
  const layer = toCut({ name: 'Old@Field', datasourceAlias: 'Field', type } as LayerRecord)
  const wanted = { LayerName: 'Old@Field', IsClipInRegion: false, DatasourceTarget: 'West', ...taken }
  expect(clipLayer(withSetting(layer, all))).toEqual(wanted)
})

test('marks are listed by the name that their user knows', () => {
  const name = 'Default_Tagging@Label_Customer#'
  const datasetName = 'Default_Tagging'
  const marks = {
    name,
    caption: name,
    datasetName,
    datasourceAlias: 'Label_Customer#',
    type: DatasetType.CAD,
  }
  expect(toCut(marks as LayerRecord).caption).toBe('My Marks')
})
