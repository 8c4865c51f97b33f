/**
 * A colour as the engine keeps it: alpha, blue, green and red, one byte each, as a signed number.
 * Red, green and blue go from 0 to 255, alpha from 0 to 1.
 */
export function packColor(r: number, g: number, b: number, a = 1): number {
  return ((255 * a) << 24) | (b << 16) | (g << 8) | r
}

/** Nothing for a missing colour and for 0, which means "no colour set". */
export function unpackColor(packed: number | undefined) {
  if (!packed) return undefined
  return {
    r: packed & 255,
    g: (packed >> 8) & 255,
    b: (packed >> 16) & 255,
    a: ((packed >> 24) & 255) / 255,
  }
}
