import type { Bounds } from './types'

/** Whether data that don't say in which system they are can be longitudes and latitudes: then they are taken for that. */
export const looksLikeDegrees = ({ left, bottom, right, top }: Bounds): boolean =>
  left >= -180 && right <= 180 && bottom >= -90 && top <= 90
