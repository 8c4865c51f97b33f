import { OProcess } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { GLOBAL } from '@/utils/GLOBAL'

type Place = Parameters<typeof OProcess.isFarFromCoordSys>

/** Asks when data lie far from the area that a system is made for. False: another one is wanted. */
export async function mayLieThere(...place: Place): Promise<boolean> {
  const dialog = GLOBAL.SimpleDialog
  if (!dialog || !(await OProcess.isFarFromCoordSys(...place))) return true
  return new Promise((resolve) => {
    dialog.set({
      text: words().Application.FAR_SYSTEM,
      confirmText: words().Prompt.YES,
      cancelText: words().Prompt.NO,
      confirmAction: () => resolve(true),
      cancelAction: () => resolve(false),
    })
    dialog.setVisible(true)
  })
}
