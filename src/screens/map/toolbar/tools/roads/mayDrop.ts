import { OCollector } from '@/bridge/EngineBridge'
import { isMeant } from '@/components/isMeant'
import { words } from '@/language'

/** Whether what was walked and not stored may go. Nobody walks it twice for a slip of the finger: that is asked first. */
export async function mayDrop(): Promise<boolean> {
  if ((await OCollector.getPositionReport()).count < 2) return true
  const { DELETE_CONFIRM, DELETE, CANCEL } = words().Prompt
  return isMeant(DELETE_CONFIRM, DELETE, CANCEL)
}
