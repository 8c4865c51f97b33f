import type { Hsv } from './hsv'

/** From the middle of a picker, rightwards and downwards, in shares of its radius. */
export interface Place {
  x: number
  y: number
}

/** Hues go round clockwise from the right. */
export const hueAt = ({ x, y }: Place) => ((Math.atan2(y, x) * 180) / Math.PI + 360) % 360

/** Hue by direction, saturation by distance; the rim holds what is dragged over it. */
export const wheelColor = (place: Place): Hsv => ({
  h: hueAt(place),
  s: Math.min(1, Math.hypot(place.x, place.y)),
  v: 1,
})

export function onRing(hue: number, distance: number): Place {
  const angle = (hue * Math.PI) / 180
  return { x: Math.cos(angle) * distance, y: Math.sin(angle) * distance }
}

/** Where the hue ring begins; the corners of the triangle touch it. */
export const RING = 0.8

const sine = Math.sqrt(3) / 2
export const corners = {
  hue: { x: 0, y: -RING },
  white: { x: -RING * sine, y: RING / 2 },
  black: { x: RING * sine, y: RING / 2 },
}

export function inTriangle({ s, v }: Pick<Hsv, 's' | 'v'>): Place {
  const { hue, white, black } = corners
  const mix = (axis: 'x' | 'y') => s * v * hue[axis] + (1 - s) * v * white[axis] + (1 - v) * black[axis]
  return { x: mix('x'), y: mix('y') }
}

/** A place outside the triangle stands for the nearest colour of its edge. */
export function triangleColor({ x, y }: Place): Pick<Hsv, 's' | 'v'> {
  const toHue = (1 - (2 * y) / RING) / 3
  const slope = x / (RING * sine)
  const hue = Math.max(0, toHue)
  const white = Math.max(0, (1 - toHue - slope) / 2)
  const black = Math.max(0, (1 - toHue + slope) / 2)
  return { s: hue + white === 0 ? 0 : hue / (hue + white), v: (hue + white) / (hue + white + black) }
}
