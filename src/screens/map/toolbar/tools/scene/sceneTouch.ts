import { OScene } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** What a touch in the scene does. */
    action3d?: string
  }
}

/** Whether a tool can begin. If not, the user hears why. */
export function isSceneOpen(): boolean {
  if (!GLOBAL.openWorkspace) Toast.show(words().Prompt.PLEASE_OPEN_SCENE)
  return Boolean(GLOBAL.openWorkspace)
}

/** Touches tell what an object is, as before the tool. */
export async function giveTouchesBack(): Promise<void> {
  GLOBAL.action3d = 'PAN3D'
  await OScene.checkoutListener('startTouchAttribute')
  await OScene.setAction('PAN3D')
}
