/*
 * Walks each block through offset tables, where `objects` bounds the parts of an object and
 * `parts` the vertices of a part, and keeps the best vertex and the best edge place apart until
 * the end.
 */
import type { ViewBlock } from '../data/types'
import type { Position } from '../geometry/types'

/** The nearest vertex within reach, or else the nearest place on a line; null when nothing is that near. */
export function snap(
  [x, y]: Position,
  blocks: readonly { block: ViewBlock; hidden: readonly number[] }[],
  reach: number,
): Position | null {
  let vertex: Position | null = null
  let edge: Position | null = null
  // Both limits start at `reach` and only shrink; `<=` lets a place exactly at reach count, and of
  // two equally near the later wins.
  let vertexAway = reach
  let edgeAway = reach
  for (const { block, hidden } of blocks) {
    const { ids, objects, parts, coordinates, shapes } = block
    for (let i = 0; i < ids.length; i++) {
      if (hidden.includes(ids[i])) continue
      for (let part = objects[i]; part < objects[i + 1]; part++)
        for (let n = parts[part]; n < parts[part + 1]; n++) {
          const a = coordinates[2 * n]
          const b = coordinates[2 * n + 1]
          const away = Math.hypot(a - x, b - y)
          if (away <= vertexAway) {
            vertexAway = away
            vertex = [a, b]
          }
          // The last vertex of a part starts no edge; going on would join it to the next part.
          if (shapes[i] === 0 || n + 1 >= parts[part + 1]) continue
          const dx = coordinates[2 * n + 2] - a
          const dy = coordinates[2 * n + 3] - b
          // For [30, 4] on the edge from [0, 0] to [100, 0] this is 3000 / 10000 = 0.3. Two equal
          // vertices give 0 / 1, which the next line skips.
          const share = ((x - a) * dx + (y - b) * dy) / (dx * dx + dy * dy || 1)
          if (share <= 0 || share >= 1) continue
          const beside = Math.hypot(a + dx * share - x, b + dy * share - y)
          if (beside <= edgeAway) {
            edgeAway = beside
            edge = [a + dx * share, b + dy * share]
          }
        }
    }
  }
  return vertex ?? edge
}
