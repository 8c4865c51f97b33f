/*
 * Turns one gesture into at most one move of the map. The mode decides which table counts, and a
 * gesture that this table lacks leaves the view as it is.
 */
import type { DrawnMap } from '../view/types'
import type { Gesture } from './readGesture'

export type SteeringMode = 'MODE_ZOOM' | 'MODE_PAN' | 'MODE_OVERLOOK'

/** Parts of the screen that the map moves by. */
const ways: Partial<Record<Gesture, [right: number, down: number]>> = {
  up: [0, -0.25],
  down: [0, 0.25],
  left: [-0.25, 0],
  right: [0.25, 0],
}
const zooms: Partial<Record<Gesture, number>> = { magnify: 2, shrink: 0.5 }
/** Degrees. */
const slants: Partial<Record<Gesture, number>> = { up: 15, down: -15 }
const steepest = 60

/** Each mode listens to its own gestures. */
export function steerMap(
  view: Pick<DrawnMap, 'size' | 'slant' | 'toMap' | 'moveTo'>,
  mode: SteeringMode,
  gesture: Gesture,
): void {
  const way = ways[gesture]
  const zoom = zooms[gesture]
  const slant = slants[gesture]
  if (mode === 'MODE_PAN' && way) {
    const { width, height } = view.size()
    // With 800 by 600, `right` makes the map point under (600, 300) the new centre.
    view.moveTo({ center: view.toMap({ x: width * (0.5 + way[0]), y: height * (0.5 + way[1]) }) })
  }
  if (mode === 'MODE_ZOOM' && zoom) view.moveTo({ zoom })
  // From 50, `up` stops at 60 instead of 65; from 10, `down` stops at 0.
  if (mode === 'MODE_OVERLOOK' && slant)
    view.moveTo({ slant: Math.min(steepest, Math.max(0, view.slant() + slant)) })
}
