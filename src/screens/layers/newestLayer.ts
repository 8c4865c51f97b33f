import type { LayerRecord } from '@/bridge/EngineBridge'
import { isBaseLayer } from '@/utils/baseMaps'
import { isMarks } from './manager/sections'

/** The layer that came onto the map last: it lies on top of all but the user's marks, unless it holds marks itself. */
export const newestLayer = (layers: readonly LayerRecord[]): LayerRecord | undefined =>
  layers.find((layer) => !isMarks(layer) && !isBaseLayer(layer)) ?? layers[0]
