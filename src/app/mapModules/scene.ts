import { OScene } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { ConstInfo } from '@/constants/ConstInfo'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** A workspace with 3D scenes is open. */
    openWorkspace?: boolean
  }
}

/** Saves the open scene. False: it is as before. */
export async function saveScene(): Promise<boolean> {
  if (!GLOBAL.openWorkspace) return true
  const isSaved = await OScene.save().then(
    (answer) => answer !== false,
    () => false,
  )
  Toast.show(isSaved ? ConstInfo.SAVE_SCENE_SUCCESS : words().Prompt.SAVE_FAILED)
  return isSaved
}

export async function closeScene(): Promise<void> {
  if (GLOBAL.openWorkspace) await OScene.closeWorkspace().catch((error) => console.warn(String(error)))
}
