import { Action } from '../codes/Action'
import { editorOf } from '../edit/Editor'
import type { Measurement } from '../measure/measure'
import type { Session } from '../session'

/**
 * Each starts measuring and tells every result. Setting the same action again begins anew and tells the same
 * listener.
 */
export function createMeasuringOperations(session: Session) {
  const starting = (action: number) => async (listener: (measurement: Measurement) => void) => {
    const editor = editorOf(session)
    editor.onMeasured = listener
    await editor.setAction(action)
    return true
  }
  return {
    measureLength: starting(Action.MEASURELENGTH),
    measureArea: starting(Action.MEASUREAREA),
    measureAngle: starting(Action.MEASUREANGLE),
  }
}
