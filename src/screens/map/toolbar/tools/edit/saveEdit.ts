import { Action, OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { tellFailure, whyNotDrawn } from '@/utils/whyFailed'
import { mayStore } from '../../../CrossingQuestion'
import { whatLacks } from '../../../storedOrTold'

let last: Promise<unknown> = Promise.resolve()

/** Settles once nothing is on its way into the data any more. */
export const savesDone = (): Promise<unknown> => last

/** Writes what was drawn and changed. What can't be written stays on the map, to be tried again. */
export function saveEdit(prepare?: () => Promise<unknown>): Promise<boolean> {
  const saved = save(prepare)
  last = saved
  return saved
}

/** What is drawn by hand stays on the map while it is no object yet. */
async function whatDrawingLacks(): Promise<string> {
  const action = await OMap.getAction()
  if (action === Action.CREATEPLOT) return words().Application.PLOT_SECOND_PLACE
  const isRegion = action === Action.CREATEPOLYGON || action === Action.DRAWPLOYGON
  return whatLacks(isRegion ? 'region' : 'line')
}

async function save(prepare?: () => Promise<unknown>): Promise<boolean> {
  try {
    await prepare?.()
    if (!(await mayStore(OMap.hasCrossing))) return false
    if ((await OMap.submit()) || !(await OMap.hasUnsavedEdit())) return true
    Toast.show(await whatDrawingLacks())
    return false
  } catch (error) {
    tellFailure(words().Prompt.SAVE_FAILED, error, whyNotDrawn(error))
    return false
  }
}
