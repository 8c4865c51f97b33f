import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { tellFailure, whyNotDrawn } from '@/utils/whyFailed'
import { mayStore } from '../../../CrossingQuestion'

let last: Promise<unknown> = Promise.resolve()

/** Settles once nothing is on its way into the data any more. */
export const savesDone = (): Promise<unknown> => last

/** Writes what was drawn and changed. What can't be written stays on the map, to be tried again. */
export function saveEdit(prepare?: () => Promise<unknown>): Promise<boolean> {
  const saved = save(prepare)
  last = saved
  return saved
}

async function save(prepare?: () => Promise<unknown>): Promise<boolean> {
  try {
    await prepare?.()
    if (!(await mayStore(OMap.hasCrossing))) return false
    await OMap.submit()
    return true
  } catch (error) {
    tellFailure(words().Prompt.SAVE_FAILED, error, whyNotDrawn(error))
    return false
  }
}
