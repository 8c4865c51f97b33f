import { awayFrom } from '../geometry/awayFrom'
import { move } from '../geometry/move'
import { moveVertex } from '../geometry/moveVertex'
import { nearestVertex } from '../geometry/nearest'
import type { Geometry, Position } from '../geometry/types'
import { gripOf } from '../plot/grip'
import { plotFaces } from '../plot/plotGeometry'
import type { Editor, Tool } from './Editor'
import type { Touched } from './objectAt'
import { itemOf, ownStyle } from './shownEdit'

/** A finger takes a control point within this many half widths of its own. */
const reach = 2

/** A drag on a control point bends the symbol, one that begins elsewhere on it takes it along. It follows the finger. */
export function bendPlotTool(editor: Editor): Tool {
  let held: { subject: Touched; change(to: Position): Geometry } | null = null
  const show = (to?: Position) => {
    const items = held && to ? itemOf(held.subject.layer, changed(held, to), styleOf(held.subject)) : []
    editor.session.view?.setOverlay(
      'held',
      items.map((item) => ({ ...item, handles: true })),
    )
  }
  return {
    shows: 'vertices',
    dragStart({ map, tolerance }) {
      const { subject } = editor
      const grip = subject && gripOf(subject.feature)
      if (!subject || !grip) return false
      const { layer, feature } = subject
      const shown = layer.toMap(grip)
      const place = nearestVertex(shown, map)
      const isOnPoint = place.away <= reach * tolerance
      if (!isOnPoint && !isOnPlot(layer.toMap(feature.geometry!), map, tolerance)) return false
      held = {
        subject,
        change: (to) =>
          layer.fromMap(
            isOnPoint ? moveVertex(shown, place, to) : move(shown, [to[0] - map[0], to[1] - map[1]]),
          ),
      }
      editor.hold(true)
      show(map)
      return true
    },
    drag: ({ map }) => show(map),
    async dragEnd({ map }) {
      if (!held) return
      const { change } = held
      await editor.reshape(() => change(map))
      held = null
      show()
      editor.hold(false)
    },
    end() {
      held = null
      show()
    },
  }
}

const changed = (
  { subject, change }: { subject: Touched; change(to: Position): Geometry },
  to: Position,
) => ({
  ...subject.feature,
  geometry: change(to),
})
const styleOf = ({ layer, feature }: Touched) => ownStyle(layer, feature)

/** How near to a symbol's outline, or inside it, a finger has hold of all of it. */
function isOnPlot(shown: Geometry, at: Position, tolerance: number): boolean {
  const faces = plotFaces(shown)
  return awayFrom(shown, at) <= 2 * tolerance || (faces !== null && awayFrom(faces, at) === 0)
}
