import { MathUtils, type Quaternion, Vector3 } from 'three'
import { shownAngle, usualView } from '../ar/shownAngle'
import type { Box } from './Box'

/** Metres from the device. */
export interface Aside {
  east: number
  south: number
}

/** Metres. Beyond, a hand that shakes by one degree puts a thing into another street. */
const farthest = 50

/**
 * Where a thing stands whose foot is seen in a picture, on ground that is taken for flat. `turn`: how the lens looked, from
 * north; `eye`: metres from the ground to it. Nothing where the foot is too far away, or above the horizon.
 */
export function whereStands(
  { left, right, bottom }: Pick<Box, 'left' | 'right' | 'bottom'>,
  picture: { width: number; height: number },
  turn: Quaternion,
  eye: number,
): Aside | undefined {
  const up = Math.tan(MathUtils.degToRad(shownAngle(picture, picture, usualView) / 2))
  const across = (up * picture.width) / picture.height
  const way = new Vector3((left + right - 1) * across, (1 - 2 * bottom) * up, -1).applyQuaternion(turn)
  if (way.y >= 0) return undefined
  const { x: east, z: south } = way.multiplyScalar(-eye / way.y)
  return Math.hypot(east, south) < farthest ? { east, south } : undefined
}
