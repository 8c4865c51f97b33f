/**
 * A slanted look at the flat map. The map is drawn flat on a stage, and the browser tips the stage back about the
 * middle of the screen; here is the same sum in both directions. Points are counted from that middle, downwards.
 */
import type { ScreenPoint } from './types'

export const greatestSlant = 45

/** Distance of the eye from the screen, as a multiple of the screen's height. */
const eye = 1.5

/** How much larger than the screen the stage must be to fill it at the greatest slant. */
export const stageSize = { width: 1.55, height: 2.2 }

export function tipped(flat: ScreenPoint, slant: number, height: number): ScreenPoint {
  const angle = (slant * Math.PI) / 180
  const distance = eye * height
  const nearer = distance / (distance - flat.y * Math.sin(angle))
  return { x: flat.x * nearer, y: flat.y * Math.cos(angle) * nearer }
}

export function untipped(seen: ScreenPoint, slant: number, height: number): ScreenPoint {
  const angle = (slant * Math.PI) / 180
  const distance = eye * height
  const y = (seen.y * distance) / (distance * Math.cos(angle) + seen.y * Math.sin(angle))
  return { x: (seen.x * (distance - y * Math.sin(angle))) / distance, y }
}

export const lensStyle = (slant: number, height: number): string =>
  slant ? `perspective(${eye * height}px) rotateX(${slant}deg)` : ''
