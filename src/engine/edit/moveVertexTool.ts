import { isClosed, linesOf } from '../geometry/lines'
import { moveVertex } from '../geometry/moveVertex'
import { nearestVertex, type VertexPlace } from '../geometry/nearest'
import type { Geometry, Line, Position } from '../geometry/types'
import type { OverlayItem } from '../view/types'
import type { Editor, Tool } from './Editor'
import { editedLook } from './looks'

/** A finger takes a vertex within this many half widths of its own. */
const reach = 2

/**
 * A drag takes the nearest vertex along. While it moves, only the edges beside it are drawn anew: the rest of
 * the shape, however large, is shown once.
 */
export function moveVertexTool(editor: Editor): Tool {
  const { session } = editor
  let held: { place: VertexPlace; beside: Line[] } | null = null
  const show = (to: Position) => {
    const edges = held!.beside.map(
      (end): OverlayItem => ({
        geometry: { type: 'LineString', coordinates: [...end, to] },
        style: editedLook,
      }),
    )
    const vertex: Geometry = { type: 'Point', coordinates: to }
    session.view?.setOverlay('held', [...edges, { geometry: vertex, style: editedLook, handles: true }])
  }
  const clear = () => {
    held = null
    session.view?.setOverlay('held', [])
    session.view?.setOverlay('rest', [])
  }
  return {
    shows: 'vertices',
    dragStart({ map, tolerance }) {
      const { subject } = editor
      if (!subject?.feature.geometry) return false
      const shown = subject.layer.toMap(subject.feature.geometry)
      const place = nearestVertex(shown, map)
      if (place.away > reach * tolerance) return false
      const rest = withoutVertex(shown, place)
      held = { place, beside: rest.beside }
      editor.hold(true)
      const outline: Geometry = { type: 'MultiLineString', coordinates: rest.lines }
      session.view?.setOverlay('rest', rest.lines.length ? [{ geometry: outline, style: editedLook }] : [])
      return true
    },
    drag: ({ map }) => show(map),
    async dragEnd({ map }) {
      if (!held) return
      const { place } = held
      await editor.reshape((geometry, layer) => moveVertex(geometry, place, layer.toData(map)))
      clear()
      editor.hold(false)
    },
    end: clear,
  }
}

/** All outlines without the edges at one vertex, and the vertices at the other ends of these. */
function withoutVertex(geometry: Geometry, place: VertexPlace): { lines: Line[]; beside: Line[] } {
  const all = linesOf(geometry)
  const touched = openAt(all[place.line], place.vertex).filter((line) => line.length > 0)
  const others = all.filter((_, n) => n !== place.line)
  const ends = isClosed(all[place.line])
    ? [[touched[0][0]], [touched[0][touched[0].length - 1]]]
    : touched.map((line, n) => [n === 0 && place.vertex > 0 ? line[line.length - 1] : line[0]])
  return { lines: [...others, ...touched].filter((line) => line.length > 1), beside: ends }
}

/** What is left of a line when a vertex is taken out and nothing closes the gap. */
function openAt(line: Line, vertex: number): Line[] {
  if (!isClosed(line)) return [line.slice(0, vertex), line.slice(vertex + 1)]
  const corners = line.slice(0, -1)
  const place = vertex % corners.length
  return [[...corners.slice(place + 1), ...corners.slice(0, place)]]
}
