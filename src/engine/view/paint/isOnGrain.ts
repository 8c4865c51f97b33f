import type { ViewBlock } from '../../data/types'
import type { Position } from '../../geometry/types'

/** Where regions take this share of their ground, no finger meets what is between them. */
const closed = 0.7

/** Whether a position of the map lies on a region too small to be told apart, or on one that it stands for. */
export function isOnGrain(block: ViewBlock, i: number, [x, y]: Position): boolean {
  const { objects, parts, coordinates, grains } = block
  const [start, end] = [parts[objects[i]], parts[objects[i + 1]]]
  const [width, told] = [grains![2 * i], grains![2 * i + 1]]
  const isWithin = (middleX: number, middleY: number, across: number, up: number) =>
    Math.abs(x - middleX) <= across / 2 && Math.abs(y - middleY) <= up / 2
  if (told > 0) {
    for (let n = start; n < end; n++)
      if (isWithin(coordinates[2 * n], coordinates[2 * n + 1], width, width)) return true
    return false
  }
  const [left, bottom, right, top] = coordinates.subarray(2 * start, 2 * start + 4)
  const [across, up] = [right - left, top - bottom]
  const middle = [(left + right) / 2, (bottom + top) / 2] as const
  if (told === 0) return isWithin(...middle, width, width)
  return -told * width ** 2 >= closed * across * up && isWithin(...middle, across, up)
}
