import { type LayerRecord, OMap } from '@/bridge/EngineBridge'

/** The same layers, those of a group in the place of the group itself. */
export async function dataLayers(layers: readonly LayerRecord[]): Promise<LayerRecord[]> {
  const inner = layers.map(async (layer) =>
    layer.type === 'layerGroup' ? dataLayers(await OMap.getLayersByGroupPath(layer.path)) : [layer],
  )
  return (await Promise.all(inner)).flat()
}
