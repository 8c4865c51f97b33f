/** Coordinates and errors as a surveyor reads them: to the millimetre, or to the hundredth of a metre in degrees. */
import { isGeographic, isPlaced, projectionIn, unknownSystem } from '../geometry/crs'
import type { CoordinateSystem, Position } from '../geometry/types'

const digitsIn = (system: CoordinateSystem) => (isGeographic(system) ? 7 : 3)

export function placeText([x, y]: Position, system = unknownSystem): string {
  const digits = digitsIn(system)
  return `X ${x.toFixed(digits)}  Y ${y.toFixed(digits)}`
}

/** Empty while nothing can be said of a pair. */
export const errorText = (error: number | null, system = unknownSystem): string =>
  error === null ? '' : `${error.toFixed(digitsIn(system))}${unitOf(system)}`

function unitOf(system: CoordinateSystem): string {
  if (!isPlaced(system)) return ''
  if (isGeographic(system)) return '°'
  const { to_meter: metres = 1 } = projectionIn(system.definition)
  if (metres === 1) return ' m'
  return Math.abs(metres - 0.3048) < 1e-5 ? ' ft' : ''
}
