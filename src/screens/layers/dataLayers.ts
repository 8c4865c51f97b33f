import { type LayerRecord, OMap } from '@/bridge/EngineBridge'

/** The same layers, those of a group in the place of the group itself. What isn't wanted goes with all that it holds. */
export async function dataLayers(
  layers: readonly LayerRecord[],
  isWanted = (_: LayerRecord) => true,
): Promise<LayerRecord[]> {
  const inner = layers
    .filter(isWanted)
    .map(async (layer) =>
      layer.type === 'layerGroup'
        ? dataLayers(await OMap.getLayersByGroupPath(layer.path), isWanted)
        : [layer],
    )
  return (await Promise.all(inner)).flat()
}
