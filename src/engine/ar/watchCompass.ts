import type { Quaternion } from 'three'
import { headingOf, lensTurn } from './turns'

interface CompassReading extends DeviceOrientationEvent {
  /** iPhones count `alpha` from anywhere and tell this beside it: clockwise from north. */
  webkitCompassHeading?: number
}

export interface Compass {
  /** How the lens looks into a room whose −z is north, once the device has told. */
  turn(): Quaternion | undefined
  /** Where the lens looks, clockwise from north. */
  heading(): number | undefined
  end(): void
}

export function watchCompass(): Compass {
  let turn: Quaternion | undefined
  const hear = ({ alpha, beta, gamma, absolute, webkitCompassHeading }: CompassReading) => {
    const north = webkitCompassHeading === undefined ? alpha : 360 - webkitCompassHeading
    if (north === null || beta === null || gamma === null) return
    if (absolute || webkitCompassHeading !== undefined)
      turn = lensTurn({ alpha: north, beta, gamma }, screen.orientation?.angle ?? 0)
  }
  const kinds = ['deviceorientationabsolute', 'deviceorientation'] as const
  for (const kind of kinds) addEventListener(kind, hear)
  return {
    turn: () => turn,
    heading: () => turn && headingOf(turn),
    end() {
      for (const kind of kinds) removeEventListener(kind, hear)
    },
  }
}
