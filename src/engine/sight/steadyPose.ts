import type { Gesture, Pose } from './readGesture'

/** So many equal readings make a gesture; then nothing is heard for a while, in milliseconds. */
const readings = 3
const quiet = 1000

/** Tells a gesture that is meant from arms that are passing by. */
export function steadyPose(): (pose: Pose | undefined, now: number) => Pose | undefined {
  let last: Gesture | undefined
  let times = 0
  let heard = Number.NEGATIVE_INFINITY
  return (pose, now) => {
    if (now - heard < quiet) return undefined
    times = pose?.gesture === last ? times + 1 : 1
    last = pose?.gesture
    if (!pose || times < readings) return undefined
    heard = now
    times = 0
    return pose
  }
}
