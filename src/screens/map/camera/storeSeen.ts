import { OAIDetectView, OMediaCollector } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { ChunkType } from '@/constants/ChunkType'
import { ConstPath } from '@/constants/ConstPath'
import { LayerUtils } from '@/screens/layers/LayerUtils'
import { showOutcome, whyNotKept } from '@/screens/mine/whyFailed'
import { store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { ToolbarDispatcher } from '../toolbar/ToolbarDispatcher'

/** An object that was recognised in the camera's picture. */
export interface SeenObject {
  id: number | string
  name: string
  info?: string
}

/** Puts a recognised object that was tapped on the map, with its picture, and shows it there. */
export async function storeSeen({ name }: SeenObject): Promise<void> {
  if (GLOBAL.Type !== ChunkType.MAP_AR_ANALYSIS) return
  const { Prompt } = words()
  const { setToolbarVisible, switchAr } = ToolbarDispatcher.getParams()
  await setToolbarVisible?.(false)
  GLOBAL.AIDETECTCHANGE?.setVisible(false)
  const { currentLayer } = store.getState().layers
  if (LayerUtils.getLayerType(currentLayer) !== 'TAGGINGLAYER') {
    Toast.show(Prompt.PLEASE_SELECT_PLOT_LAYER)
    NavigationService.navigate('LayerManager')
    await OAIDetectView.clearClickAIRecognition?.()
    return
  }
  const { datasourceAlias = '', datasetName = '' } = currentLayer
  try {
    const folder = accountFolder(store.getState().user.currentUser.userName)
    await OMediaCollector.initMediaCollector(`${folder}${ConstPath.RelativeFilePath.Media}`)
    const record = { datasourceName: datasourceAlias, datasetName, mediaName: name }
    if (!(await OMediaCollector.addArMedia(record))) throw new Error('Nothing was stored')
    await switchAr?.(false)
    Toast.show(`${name}:${Prompt.SAVE_SUCCESSFULLY}`)
  } catch (error) {
    console.error(`What was seen can't be stored: ${error}`)
    showOutcome(Prompt.SAVE_FAILED, whyNotKept(error))
  }
}
