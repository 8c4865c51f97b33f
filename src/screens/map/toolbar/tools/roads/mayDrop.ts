import { OCollector } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { GLOBAL } from '@/utils/GLOBAL'

/** Whether what was walked and not stored may go. Nobody walks it twice for a slip of the finger: that is asked first. */
export async function mayDrop(): Promise<boolean> {
  if ((await OCollector.getPositionReport()).count < 2) return true
  const { DELETE_CONFIRM, DELETE, CANCEL } = words().Prompt
  return new Promise((answer) => {
    GLOBAL.SimpleDialog?.set({
      text: DELETE_CONFIRM,
      confirmText: DELETE,
      cancelText: CANCEL,
      confirmAction: () => answer(true),
      cancelAction: () => answer(false),
    })
    GLOBAL.SimpleDialog?.setVisible(true)
  })
}
