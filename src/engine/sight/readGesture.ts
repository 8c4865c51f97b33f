import type { Joint } from './readBody'

export type Gesture = 'up' | 'down' | 'left' | 'right' | 'shrink' | 'magnify'

export interface Pose {
  gesture: Gesture
  /** That of its least certain joint. */
  score: number
}

/** By their places among the joints. */
const pairs = { shoulders: [5, 6], wrists: [9, 10], hips: [11, 12] } as const
const least = 0.25

/**
 * What the arms say, measured in lengths of the upper body: both over the head, both spread low, one held out, both held out,
 * both before the chest.
 */
export function readGesture(joints: readonly Joint[]): Pose | undefined {
  const pair = (name: keyof typeof pairs) =>
    pairs[name].map((joint) => joints[joint]!).sort((a, b) => a.x - b.x) as [Joint, Joint]
  const [shoulders, wrists, hips] = [pair('shoulders'), pair('wrists'), pair('hips')]
  const score = Math.min(...[shoulders, wrists, hips].flat().map((joint) => joint.score))
  if (score < least) return undefined
  const body = (hips[0].y + hips[1].y - shoulders[0].y - shoulders[1].y) / 2
  const raised = wrists.map((wrist, side) => (shoulders[side]!.y - wrist.y) / body)
  const spread = [shoulders[0].x - wrists[0].x, wrists[1].x - shoulders[1].x].map((length) => length / body)
  const gesture = gestureOf(raised, spread)
  return gesture && { gesture, score }
}

function gestureOf(raised: readonly number[], spread: readonly number[]): Gesture | undefined {
  const [left, right] = spread.map((length, side) => length > 0.6 && Math.abs(raised[side]!) < 0.4)
  if (raised.every((height) => height > 0.5)) return 'up'
  if (left && right) return 'magnify'
  if (left) return 'left'
  if (right) return 'right'
  if (spread.every((length) => length > 0.35)) return 'down'
  if (raised.every((height) => Math.abs(height + 0.35) < 0.3)) return 'shrink'
  return undefined
}
