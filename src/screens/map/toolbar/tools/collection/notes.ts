import type { ToolCode } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

interface Notes {
  /** The collector bar or list of methods shown last. */
  lastType: ToolCode
  /** The device's positions are being taken as a track. */
  isRecording: boolean
  /** What is being collected has positions that somebody walked to. */
  isWalked: boolean
}

const read = () => ToolbarDispatcher.getData<Notes>()

/** What the tool remembers while it is open; another tool forgets it. */
export const notes = {
  get lastType(): ToolCode {
    return read().lastType ?? ''
  },
  get isRecording(): boolean {
    return read().isRecording ?? false
  },
  get isWalked(): boolean {
    return read().isWalked ?? false
  },
  add: (more: Partial<Notes>) => ToolbarDispatcher.addData(more),
  walked: () => ToolbarDispatcher.addData<Partial<Notes>>({ isWalked: true }),
}
