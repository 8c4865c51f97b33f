import { DataError } from '@/engine/data/DataError'
import { hexOf } from '@/engine/theme/colorSchemes'

/** Red, green and blue, 0 to 255. */
export type Channels = readonly number[]

/** A colour as charts are given it, as "#RRGGBB". */
export function chartColor(color: Channels | string): string {
  if (typeof color === 'string' && /^#[\da-f]{6}$/i.test(color)) return color
  const channels = Array.isArray(color) ? color.slice(0, 3) : []
  if (channels.length === 3 && channels.every((each) => each >= 0 && each <= 255)) return hexOf(channels)
  throw new DataError('BadValue', `${JSON.stringify(color)} is no colour`)
}
