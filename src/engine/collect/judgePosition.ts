import { lineLength } from '../geometry/lineLength'
import type { Position } from '../geometry/types'

/** A position of the device: longitude and latitude, ms since 1970, and metres around it. */
export interface Heard {
  place: Position
  time: number
  accuracy: number
}

/** Metres beyond which a position says little about where somebody walks. */
const roughest = 50
/** Metres for each second that no surveyor leaves behind. */
const fastest = 80
/** Positions come every two seconds. After so long without one, in ms, nobody knows the way between. */
const silence = 15_000
/** Within so many metres it doesn't matter either. */
const aside = 30

export const isRough = ({ accuracy }: Pick<Heard, 'accuracy'>) => accuracy > roughest

export function isReachable(from: Heard, to: Heard): boolean {
  const seconds = Math.max(2, (to.time - from.time) / 1000)
  const least = lineLength([from.place, to.place]) - from.accuracy - to.accuracy
  return least <= fastest * seconds
}

/** Whether the way to `next` is unknown. A device that gives a position a minute, `rhythm` in ms, draws no gaps. */
export function isGap(last: Heard, next: Heard, rhythm = 0): boolean {
  const isLate = next.time - last.time > Math.max(silence, 3 * rhythm)
  return isLate && lineLength([last.place, next.place]) > aside
}
