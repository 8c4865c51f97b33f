import { OMap } from '@/bridge/EngineBridge'
import { getLayers, setCurrentLayer, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** The layer that takes the user's marks. */
    TaggingDatasetName?: string
  }
}

const usualDataset = 'Default_Tagging'

/** Lays the user's own marks over the map that was opened. `isSaved`: its file remembers them. */
export async function startMarks(isSaved: boolean): Promise<void> {
  const user = store.getState().user.currentUser.userName || 'Customer'
  if (!(await OMap.openTaggingDataset(user))) return
  if (!(await OMap.hasDefaultTagging(user))) await OMap.newTaggingDataset(usualDataset, user)
  const layer = await OMap.getCurrentTaggingLayer(user)
  if (!layer) return
  GLOBAL.TaggingDatasetName = layer.name
  await OMap.setLayerEditable(layer.name, true)
  await OMap.setLayerVisible(layer.name, true)
  await store.dispatch(getLayers())
  await store.dispatch(setCurrentLayer(layer))
  if (isSaved) await OMap.saveMap('', false, false)
}
