import { awayFrom } from '../geometry/awayFrom'
import { linesOf, withLines } from '../geometry/lines'
import { move } from '../geometry/move'
import { simplify } from '../geometry/simplify'
import type { Geometry, Position } from '../geometry/types'
import type { Editor, Tool } from './Editor'
import { editedLook } from './looks'

/** A drag that begins on the edited object takes it along. */
export function moveTool(editor: Editor): Tool {
  const { session } = editor
  let from: Position | null = null
  let shadow: Geometry | null = null
  const show = (geometry: Geometry | null) =>
    session.view?.setOverlay('held', geometry ? [{ geometry, style: editedLook }] : [])
  return {
    shows: 'outline',
    dragStart({ map, tolerance }) {
      const { subject, session } = editor
      if (!subject?.feature.geometry) return false
      const shown = subject.layer.toMap(subject.feature.geometry)
      if (awayFrom(shown, map) > 3 * tolerance) return false
      from = map
      const pixel = session.view!.pixel()
      shadow = withLines(
        shown,
        linesOf(shown).map((line) => simplify(line, pixel)),
      )
      editor.hold(true)
      show(shadow)
      return true
    },
    drag: ({ map }) => show(move(shadow!, way(from!, map))),
    async dragEnd({ map }) {
      if (!from) return
      const by = way(from, map)
      from = null
      await editor.reshape((geometry, layer) => layer.fromMap(move(layer.toMap(geometry), by)))
      show(null)
      editor.hold(false)
    },
    end: () => show(null),
  }
}

const way = (from: Position, to: Position) => [to[0] - from[0], to[1] - from[1]]
