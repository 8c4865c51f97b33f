import type { Coordinate, CoordinateInputHandle } from '../navigation/CoordinateInputView'

/** The longitude and latitude that were typed; undefined while they are no place on the earth. An empty field reads 0. */
export function enteredPoint(
  panel: Pick<CoordinateInputHandle, 'getLatitudeAndLongitude'> | null,
): Coordinate | undefined {
  const point = panel?.getLatitudeAndLongitude()
  if (!point || (!point.x && !point.y)) return undefined
  return Math.abs(point.x) <= 180 && Math.abs(point.y) <= 90 ? point : undefined
}
