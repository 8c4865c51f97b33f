import type { SelectList } from '../../FunctionModule'
import { ToolbarDispatcher } from '../../ToolbarDispatcher'

interface Notes {
  /** Alias of a datasource → names of its chosen datasets. */
  chosen: SelectList
  /** The chosen symbol library. */
  library: string
  /** The group in it whose symbols are shown. */
  group: string
}

/** What the tool remembers on the way through its lists; another tool forgets it. */
export const notes = {
  get chosen(): SelectList {
    return ToolbarDispatcher.getData<Notes>().chosen ?? {}
  },
  choose: (chosen: SelectList) => ToolbarDispatcher.addData({ chosen }),
  get library() {
    return ToolbarDispatcher.getData<Notes>().library ?? ''
  },
  get group() {
    return ToolbarDispatcher.getData<Notes>().group ?? ''
  },
  openLibrary: (library: string) => ToolbarDispatcher.addData({ library, group: '' }),
  openGroup: (group: string) => ToolbarDispatcher.addData({ group }),
}
