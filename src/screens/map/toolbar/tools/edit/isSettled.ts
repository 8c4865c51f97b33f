import { OMap } from '@/bridge/EngineBridge'
import { GLOBAL } from '@/utils/GLOBAL'
import { savesDone } from './saveEdit'

/**
 * Whether a tool can be left without losing anything. If not, the user is asked, and `leave` follows the answer; without
 * it the tool ends.
 */
export async function isSettled(save: () => Promise<boolean>, leave?: () => unknown): Promise<boolean> {
  await savesDone()
  const question = GLOBAL.UnsavedEdit
  if (!question || !(await OMap.hasUnsavedEdit())) return true
  question.ask(save, leave)
  return false
}
