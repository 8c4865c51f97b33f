import { OScene } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { refreshLayer3dList, setAttributes, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** A scene is open. */
    openWorkspace?: boolean
    /** The name of the open scene. */
    sceneName?: string
  }
}

export const usualAction = 'PAN3D'

/** Before a scene is open, and after it was left. */
export function forgetScene(): void {
  GLOBAL.openWorkspace = false
  GLOBAL.sceneName = ''
  GLOBAL.action3d = ''
}

/** Opens a scene in place of the open one; with an address, it comes from a server, and without a name it is new. False: all is as before. */
export async function openScene(name: string, server?: string): Promise<boolean> {
  const open = () => (name ? OScene.openScence(name) : OScene.beginScene(words().Map_Label.SCENE))
  const isOpen = await (server ? OScene.openOnlineScene(name, server) : open())
  if (!isOpen) return false
  GLOBAL.openWorkspace = true
  GLOBAL.sceneName = name
  await store.dispatch(setAttributes([]))
  await takeTouches().catch((error: unknown) => console.warn(`Nothing in the scene can be touched: ${error}`))
  await store.dispatch(refreshLayer3dList())
  return true
}

async function takeTouches(): Promise<void> {
  await OScene.setNavigationControlVisible(false)
  await OScene.setListener()
  await Promise.all([OScene.getAttribute(), OScene.setCircleFly(), OScene.setAction(usualAction)])
  GLOBAL.action3d = usualAction
}
