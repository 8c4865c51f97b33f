/*
 * Shifts the edited object by the way a finger goes between the start and the end of a drag. The
 * start is accepted only near the shape or on its words, and prepares a shadow in map coordinates.
 * While the finger moves, only this shadow is redrawn in the overlay 'held'. The end applies the
 * whole shift once, through the editor, to the geometry itself.
 */
import { awayFrom } from '../geometry/awayFrom'
import { linesOf, withLines } from '../geometry/lines'
import { move } from '../geometry/move'
import { simplify } from '../geometry/simplify'
import type { Geometry, Position } from '../geometry/types'
import type { MapSession } from '../session'
import type { OverlayItem, Touch } from '../view/types'
import type { Editor, Tool } from './Editor'
import { fromMiddleOfText } from './fromMiddleOfText'
import { editedLook } from './looks'
import { markerRadius } from './markerRadius'
import type { Touched } from './objectAt'
import { markedItems } from './shownEdit'

/** A drag that begins on the edited object takes it along. */
export function moveTool(editor: Editor): Tool {
  const { session } = editor
  let from: Position | null = null
  let shadow: OverlayItem[] = []
  const show = (items: OverlayItem[]) => session.view?.setOverlay('held', items)
  return {
    shows: 'outline',
    dragStart(touch) {
      const { subject } = editor
      if (!subject?.feature.geometry) return false
      const shown = subject.layer.toMap(subject.feature.geometry)
      const radius = markerRadius(subject.layer, subject.feature, session.view!.pixel())
      // Both distances are in map units. With a tolerance of 10, a marker radius of 5 gives a
      // reach of 20 + 10 = 30, and a radius of 40 gives 50, so a large marker can be taken
      // anywhere on it.
      const isNear = awayFrom(shown, touch.map) <= Math.max(radius, 2 * touch.tolerance) + touch.tolerance
      if (!isNear && !isOnWords(session, subject, shown, touch)) return false
      from = touch.map
      const pixel = session.view!.pixel()
      const rough = (shape: Geometry) =>
        withLines(
          shape,
          linesOf(shape).map((line) => simplify(line, pixel)),
        )
      // The shadow is thinned out once, here, so that each move has fewer points to shift; items
      // with a plot style keep theirs.
      shadow = markedItems(subject.layer, subject.feature, editedLook).map((item) => ({
        ...item,
        geometry: item.style.plot ? item.geometry : rough(item.geometry),
      }))
      editor.hold(true)
      show(shadow)
      return true
    },
    // The shadow itself stays unmoved, and each shift counts from the start: after moves to 10 and
    // then 30 units away it is drawn 30 away, not 40.
    drag: ({ map }) =>
      show(shadow.map((item) => ({ ...item, geometry: move(item.geometry, way(from!, map)) }))),
    async dragEnd({ map }) {
      if (!from) return
      const by = way(from, map)
      from = null
      // The shift is in map units, so the geometry goes into the map's system and back. It is the
      // full one, not the thinned shadow.
      await editor.reshape((geometry, layer) => layer.fromMap(move(layer.toMap(geometry), by)))
      // The shadow stays until the change is through.
      show([])
      editor.hold(false)
    },
    end: () => show([]),
  }
}

function isOnWords(
  session: MapSession,
  { layer, feature: { text, style } }: Touched,
  shown: Geometry,
  touch: Touch,
): boolean {
  // Words stand at the first position of the shape.
  const [[position]] = linesOf(shown)
  return (
    text !== undefined &&
    fromMiddleOfText(session, text, { ...layer.layer.style.text, ...style?.text }, position, touch) < Infinity
  )
}

const way = (from: Position, to: Position) => [to[0] - from[0], to[1] - from[1]]
