import { EventConst } from '../codes/EventConst'
import { selectedObject } from '../selection'
import type { Editor, Tool } from './Editor'
import { objectAt } from './objectAt'

/** A tap selects the object under the finger. Beside everything it changes nothing, so a missed tap costs nothing. */
export function selectTool(editor: Editor): Tool {
  let lastTap = 0
  return {
    async tap(touch) {
      const tap = ++lastTap
      const touched = await objectAt(
        editor.session,
        editor.pending,
        touch,
        ({ layer }) => !editor.onlyLayer || layer.path === editor.onlyLayer,
        editor.meant,
      )
      if (!touched || tap !== lastTap) return
      const { layer, feature } = touched
      editor.selection.set([[layer.path, [feature.id]]])
      editor.edit(touched)
      editor.session.events.emit(EventConst.MAP_GEOMETRY_SELECTED, selectedObject(layer, feature))
    },
  }
}
