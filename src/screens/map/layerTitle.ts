import type { LayerRecord } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { marksDataset } from '@/constants/marksDataset'
import { LayerUtils } from '@/screens/layers/LayerUtils'
import { store } from '@/store'

/** How a layer is called for its user. The datasource of somebody's marks bears a name that tells them nothing. */
export function layerTitle(layer: Partial<LayerRecord>): string {
  const { name = '', caption = name, datasetName = '' } = layer
  if (caption !== name || LayerUtils.getLayerType(layer) !== 'TAGGINGLAYER') return caption
  const title = datasetName === marksDataset ? words().Map_Layer.PLOTS : datasetName
  // Marks that came with somebody's map stand beside the user's own.
  const [, owner, number] = /@Label_(.*)#(?:_(\d+))?$/.exec(name) ?? []
  const user = store.getState().user.currentUser.userName || 'Customer'
  const received = [owner === user ? undefined : owner, number].filter(Boolean).join(' ')
  return received ? `${title} (${received})` : title
}
