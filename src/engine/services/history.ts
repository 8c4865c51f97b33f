import type { Session } from '../session'

/** Undo and redo: of what a tool is drawing or measuring right now, else of the open map. */
export function createHistoryOperations({ history }: Session) {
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
    async clear() {
      history.clear()
      return true
    },
  }
}
