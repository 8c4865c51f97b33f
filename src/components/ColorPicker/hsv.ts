import type { Rgb } from '@/utils/dataUtil'

/** Hue in degrees, saturation and value from 0 to 1. */
export interface Hsv {
  h: number
  s: number
  v: number
}

export function rgbOf({ h, s, v }: Hsv): Rgb {
  const channel = (n: number) => {
    const k = (n + h / 60) % 6
    return Math.round(255 * v * (1 - s * Math.max(0, Math.min(k, 4 - k, 1))))
  }
  return { r: channel(5), g: channel(3), b: channel(1) }
}

/** Grey has no hue: it takes that of `last`. */
export function hsvOf({ r, g, b }: Rgb, last = 0): Hsv {
  const v = Math.max(r, g, b)
  const span = v - Math.min(r, g, b)
  if (span === 0) return { h: last, s: 0, v: v / 255 }
  const sixth = v === r ? (g - b) / span : v === g ? 2 + (b - r) / span : 4 + (r - g) / span
  return { h: ((sixth + 6) % 6) * 60, s: span / v, v: v / 255 }
}
