import { headingOf, lensTurn } from './turns'

interface CompassReading extends DeviceOrientationEvent {
  /** iPhones count `alpha` from anywhere and tell this beside it: clockwise from north. */
  webkitCompassHeading?: number
}

/** Listens to the compass. `heading` is where the lens looks, clockwise from north, once the device has told. */
export function watchCompass(): { heading(): number | undefined; end(): void } {
  let heading: number | undefined
  const hear = ({ alpha, beta, gamma, absolute, webkitCompassHeading }: CompassReading) => {
    const north = webkitCompassHeading === undefined ? alpha : 360 - webkitCompassHeading
    if (north === null || beta === null || gamma === null) return
    if (absolute || webkitCompassHeading !== undefined)
      heading = headingOf(lensTurn({ alpha: north, beta, gamma }, screen.orientation?.angle ?? 0))
  }
  const kinds = ['deviceorientationabsolute', 'deviceorientation'] as const
  for (const kind of kinds) addEventListener(kind, hear)
  return {
    heading: () => heading,
    end() {
      for (const kind of kinds) removeEventListener(kind, hear)
    },
  }
}
