import type { Bounds, Position } from '../../geometry/types'
import { DataError } from '../DataError'
import { walkPositions } from './walkPositions'
import { wkbStart } from './wellKnown'

/** What comes to no place in the other system stops the work: half a shape is no shape. */
const lost = () => new DataError('BadValue', 'A shape lies where the other coordinate system has no place')

/**
 * A stored shape with every position taken to another place, in the system of the given number. Heights, measures and
 * the kind of shape stay as they are, also where our own geometries have no word for it.
 */
export function movedShape(
  stored: Uint8Array,
  srsId: number,
  way: (position: Position) => Position,
): { shape: Uint8Array; bounds: Bounds | null } {
  const shape = stored.slice()
  const view = new DataView(shape.buffer)
  const start = wkbStart(view)
  const hasSmallHead = (shape[3]! & 1) === 1
  view.setInt32(4, srsId, hasSmallHead)
  const bounds = { left: Infinity, right: -Infinity, bottom: Infinity, top: -Infinity }

  walkPositions(view, start, ({ at: first, count, kind, little }) => {
    const step = kind.numbers * 8
    for (let at = first; at < first + count * step; at += step) {
      const given = [view.getFloat64(at, little), view.getFloat64(at + 8, little)]
      // An empty point has no numbers.
      if (Number.isNaN(given[0])) continue
      const [x, y] = way(given)
      if (!Number.isFinite(x + y)) throw lost()
      view.setFloat64(at, x, little)
      view.setFloat64(at + 8, y, little)
      if (x < bounds.left) bounds.left = x
      if (x > bounds.right) bounds.right = x
      if (y < bounds.bottom) bounds.bottom = y
      if (y > bounds.top) bounds.top = y
    }
  })
  if (bounds.left > bounds.right) return { shape, bounds: null }
  if (start > 8)
    [bounds.left, bounds.right, bounds.bottom, bounds.top].forEach((value, place) => {
      view.setFloat64(8 + place * 8, value, hasSmallHead)
    })
  return { shape, bounds }
}
