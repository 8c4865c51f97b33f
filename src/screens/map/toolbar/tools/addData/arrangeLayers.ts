import { OMap } from '@/bridge/EngineBridge'
import { LayerUtils } from '@/screens/layers/LayerUtils'
import { getLayers, store } from '@/store'

/** The layer that came last is the current one; the user's marks lie above all. */
export async function arrangeLayers(isEditable: boolean): Promise<void> {
  const layers = await store.dispatch(getLayers({ type: -1, currentLayerIndex: 0 }))
  const [top, ...others] = layers
  if (!top) return
  if (isEditable) await OMap.setLayerEditable(top.path, true)
  const marks = others.filter((layer) => LayerUtils.getLayerType(layer) === 'TAGGINGLAYER')
  for (const { path } of marks.toReversed()) await OMap.moveToTop(path)
  await OMap.refreshMap()
  await store.dispatch(getLayers())
}
