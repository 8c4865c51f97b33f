import type { MapDocument } from '../document/types'
import type { Session } from '../session'

/** Undo and redo: of what a tool is drawing or measuring right now, else of the open map. */
export function createHistoryOperations(session: Session) {
  const { history } = session
  let noted: MapDocument | null = null
  session.events.on('mapReplaced', () => {
    noted = null
  })
  const undo = (index?: number) => history.undo(index)
  const redo = (index?: number) => history.redo(index)
  return {
    getMapHistoryCount: async () => history.count,
    getMapHistoryCurrentIndex: async () => history.index,
    undo: () => undo(),
    redo: () => redo(),
    undoWithIndex: undo,
    redoWithIndex: redo,
    addMapHistory: async () => history.settle(),
    remove: async (index: number) => history.remove(index),
    removeRange: async (first: number, last: number) => history.remove(first, last),
    /** Remembers the map as a tool finds it. */
    async noteMap() {
      noted = session.document
      return true
    },
    /** The map is as it was noted last. What was tried out since is no step that could be undone or redone. */
    async giveMapBack() {
      // Whatever still works on a change hears that nobody wants it any more.
      session.events.emit('mapGivenBack', undefined)
      if (noted && noted !== session.document) session.restore(noted)
      return noted !== null
    },
    async clear() {
      history.clear()
      return true
    },
  }
}
