import { OMap } from '@/bridge/EngineBridge'
import { marksDataset } from '@/constants/marksDataset'
import type { MeasureCollectData } from '@/screens/ar/afterDatum'
import { LayerUtils } from '@/screens/layers/LayerUtils'
import { setCurrentLayer, store } from '@/store'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'
import { userName } from '../start/account'

/** The marks that take what is collected in the camera's picture: those of the current layer, else the usual ones. */
export async function taggingTarget(): Promise<MeasureCollectData> {
  const { currentLayer } = store.getState().layers
  const { datasourceAlias = '', datasetName = '' } = currentLayer
  if (LayerUtils.getLayerType(currentLayer) === 'TAGGINGLAYER') return { datasourceAlias, datasetName }
  await ToolbarDispatcher.getParams().marksShown?.()
  const user = userName()
  if (!(await OMap.hasDefaultTagging(user))) await OMap.newTaggingDataset(marksDataset, user)
  return { datasourceAlias: `Label_${user}#`, datasetName: marksDataset }
}

/** The same target, and its layer becomes the current one. */
export async function chooseTaggingTarget(): Promise<MeasureCollectData> {
  const target = await taggingTarget()
  const layers = await OMap.getTaggingLayers(userName())
  const layer = layers.find(
    ({ datasourceAlias, datasetName }) =>
      datasourceAlias === target.datasourceAlias && datasetName === target.datasetName,
  )
  if (layer) await store.dispatch(setCurrentLayer(layer))
  return target
}

/** A map that has just opened may still be bringing them. */
export async function hasTaggingLayer(): Promise<boolean> {
  await ToolbarDispatcher.getParams().marksShown?.()
  return (await OMap.getTaggingLayers(userName())).length > 0
}
