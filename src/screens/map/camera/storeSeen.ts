import { OAIDetectView, type SeenObject } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { showDrawn } from '@/screens/ar/showDrawn'
import { LayerUtils } from '@/screens/layers/LayerUtils'
import { storeMedia } from '@/screens/media/storeMedia'
import { store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { marksShown } from '../dressMap'
import { ToolbarDispatcher } from '../toolbar/ToolbarDispatcher'

/** Puts a recognised object that was tapped on the map where it stands, with its picture, and shows it there. */
export async function storeSeen({ name, info, place, isUnplaced }: SeenObject): Promise<void> {
  const { Application, Prompt } = words()
  const { setToolbarVisible, switchAr } = ToolbarDispatcher.getParams()
  await setToolbarVisible?.(false)
  GLOBAL.AIDETECTCHANGE?.setVisible(false)
  // Whoever is quick taps before the map has brought its marks.
  await marksShown()
  const { currentLayer } = store.getState().layers
  if (LayerUtils.getLayerType(currentLayer) !== 'TAGGINGLAYER') {
    Toast.show(Prompt.PLEASE_SELECT_PLOT_LAYER)
    NavigationService.navigate('LayerManager')
    await OAIDetectView.clearClickAIRecognition()
    return
  }
  const { datasourceAlias = '', datasetName = '' } = currentLayer
  const remark = place && isUnplaced ? Application.THING_HERE : ''
  if (!(await storeMedia({ datasourceAlias, datasetName }, [info], place ?? 'map', name, remark))) return
  await switchAr?.(false)
  if (place) await showDrawn({ x: place[0], y: place[1] })
}
