import type { ViewBlock } from '../data/types'
import type { Picture } from '../view/paint/picture'
import type { Box } from '../view/paint/Room'
import { project } from '../view/paint/VectorPainting'
import { crossingsAt } from './anchors'

/** Shares of the seen height at which room is looked for, the middle first. */
const rows = [0.5, 0.4, 0.6, 0.25, 0.75, 0.1, 0.9]

/**
 * Brings the names of regions that aren't wholly on the screen at their own place to where most of the region is seen.
 * Changes `points`; `widths` and `heights` are those of the names, 0 where there is none.
 */
export function keepWithinView(
  points: Float32Array,
  widths: Float32Array,
  heights: Float32Array,
  { shapes, objects, parts, coordinates }: ViewBlock,
  { camera, screen = camera }: Pick<Picture, 'camera' | 'screen'>,
): void {
  const [beside, above] = [(camera.width - screen.width) / 2, (camera.height - screen.height) / 2]
  for (let i = 0; i < shapes.length; i++) {
    if (shapes[i] !== 2 || !widths[i]) continue
    // Where the middle of a name may lie.
    const [left, top] = [beside + widths[i] / 2, above + heights[i] / 2]
    const [right, bottom] = [camera.width - left, camera.height - top]
    const [x, y] = [points[2 * i], points[2 * i + 1]]
    if (x >= left && x <= right && y >= top && y <= bottom) continue
    const start = parts[objects[i]]
    const outline = project(camera, coordinates.subarray(2 * start, 2 * parts[objects[i + 1]]))
    const rings = parts.subarray(objects[i], objects[i + 1] + 1).map((n) => n - start)
    const window: Box = [beside, top, camera.width - beside, bottom]
    // A region of which less is seen than half of its name would only be mistaken for its neighbour.
    const place = roomiest(outline, rings, window, widths[i] / 2)
    if (place) points.set([Math.max(left, Math.min(right, place[0])), place[1]], 2 * i)
  }
}

/** The middle of the widest stretch that rings, filled even-odd, have within a window. */
function roomiest(
  outline: Float32Array,
  rings: Uint32Array,
  [left, top, right, bottom]: Box,
  least: number,
): [x: number, y: number] | null {
  let [highest, lowest] = [bottom, top]
  for (let n = 1; n < outline.length; n += 2) {
    highest = Math.min(highest, outline[n])
    lowest = Math.max(lowest, outline[n])
  }
  const [from, to] = [Math.max(highest, top), Math.min(lowest, bottom)]
  let place: ReturnType<typeof roomiest> = null
  let widest = least
  for (const share of from < to ? rows : []) {
    const y = from + (to - from) * share
    const crossings = crossingsAt(y, outline, rings)
    for (let n = 0; n + 1 < crossings.length; n += 2) {
      const [start, end] = [Math.max(left, crossings[n]), Math.min(right, crossings[n + 1])]
      if (end - start <= widest) continue
      widest = end - start
      place = [(start + end) / 2, y]
    }
  }
  return place
}
