import type { SelectedObject } from '@/bridge/EngineBridge'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

interface Notes {
  event: SelectedObject
}

/** The mark that is being edited or styled. */
export const markNotes = {
  get mark(): SelectedObject | undefined {
    return ToolbarDispatcher.getData<Notes>().event
  },
  set mark(event: SelectedObject) {
    ToolbarDispatcher.addData<Notes>({ event })
  },
}
