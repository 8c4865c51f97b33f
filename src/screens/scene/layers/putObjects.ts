import { type HouseHeight, OScene, type SceneObjects } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { ToolbarDispatcher } from '@/screens/map/toolbar/ToolbarDispatcher'
import { refreshLayer3dList, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { flyTo } from './flyTo'

/** Puts something into the open scene, or into a new one where none is open, and goes there. False: it isn't there. */
export async function putObjects(objects: SceneObjects, height?: HouseHeight): Promise<boolean> {
  const { LOADING, ADD_FAILED } = words().Prompt
  // What nobody sees isn't drawn, and so it wouldn't come to stand.
  NavigationService.navigate('Map3D')
  if (!GLOBAL.openWorkspace && !(await ToolbarDispatcher.getParams().openScene?.(''))) {
    Toast.show(ADD_FAILED)
    return false
  }
  GLOBAL.Loading?.setLoading(true, LOADING)
  try {
    const added = await OScene.addSceneObjects(objects, height)
    await store.dispatch(refreshLayer3dList())
    // Why something can't be drawn is told by the scene itself.
    if (added) await flyTo(added)
    return added !== false
  } catch (error) {
    tellFailure(ADD_FAILED, error)
    return false
  } finally {
    GLOBAL.Loading?.setLoading(false)
  }
}
