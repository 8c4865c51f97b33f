import { isPlotDataset, type LayerRecord } from '@/bridge/EngineBridge'
import { isBaseLayer } from '@/utils/baseMaps'
import { isMarks } from './manager/sections'

/** The layer that came onto the map last: it lies on top of all but what the user has drawn, unless it holds marks itself. */
export const newestLayer = (layers: readonly LayerRecord[]): LayerRecord | undefined =>
  layers.find((layer) => !isMarks(layer) && !isPlotDataset(layer.name) && !isBaseLayer(layer)) ?? layers[0]
