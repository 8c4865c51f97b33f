import type { Position } from '../geometry/types'
import { localFrame } from './localFrame'
import type { ClipBox } from './types'

const names = ['X', 'Y', 'Z', 'zRot', 'length', 'width', 'height'] as const

/** Others count all angles from 0 to 360: west of Greenwich and south of the equator comes after 180. */
export const toValues = (box: ClipBox): ClipBox => ({
  ...box,
  X: (box.X + 360) % 360,
  Y: (box.Y + 360) % 360,
  zRot: (box.zRot + 360) % 360,
})

/** The box that such values mean; null while they say none. */
export function fromValues(values: Partial<Record<keyof ClipBox, unknown>>): ClipBox | null {
  const numbers = names.map((name) => (values[name] === undefined ? Number.NaN : Number(values[name])))
  if (!numbers.every(Number.isFinite)) return null
  const [X, Y, Z, zRot, length, width, height] = numbers
  return { X: signed(X), Y: Math.max(-90, Math.min(90, signed(Y))), Z, zRot, length, width, height }
}

const signed = (angle: number) => ((((angle + 180) % 360) + 360) % 360) - 180

/** Whether a longitude, latitude and height lies in the box. */
export function isInBox({ X, Y, Z, zRot, length, width, height }: ClipBox, [x, y, z = 0]: Position): boolean {
  const [east, north, up] = localFrame([X, Y])(x, y, z - Z)
  const [sin, cos] = [Math.sin((zRot * Math.PI) / 180), Math.cos((zRot * Math.PI) / 180)]
  const [along, across] = [east * cos - north * sin, east * sin + north * cos]
  return Math.abs(along) <= length / 2 && Math.abs(across) <= width / 2 && up >= 0 && up <= height
}
