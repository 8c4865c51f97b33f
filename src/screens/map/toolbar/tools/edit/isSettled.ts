import { OMap } from '@/bridge/EngineBridge'
import { GLOBAL } from '@/utils/GLOBAL'

/** Whether a tool can end without losing anything. If not, the user is asked, and the tool ends with the answer. */
export async function isSettled(save: () => Promise<boolean>): Promise<boolean> {
  const question = GLOBAL.UnsavedEdit
  if (!question || !(await OMap.hasUnsavedEdit())) return true
  question.ask(save)
  return false
}
