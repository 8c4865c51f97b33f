import type { ControlPointSet } from '@/bridge/EngineBridge'
import { isNumberSoFar, typedNumber } from '@/components/Input/typedNumber'

/** A number as the engine has it, or what was typed in its place. */
type Coordinate = number | string
export interface TypedPoint {
  x: Coordinate
  y: Coordinate
}
export interface ControlPointRow {
  originalPoint: TypedPoint | null
  targetPoint: TypedPoint | null
}
export type PointSide = keyof ControlPointRow

export function rowsOfPoints({ originalPoints, targetPoints }: ControlPointSet): ControlPointRow[] {
  const count = Math.max(originalPoints.length, targetPoints.length)
  return Array.from({ length: count }, (_, place) => ({
    originalPoint: originalPoints[place] ?? null,
    targetPoint: targetPoints[place] ?? null,
  }))
}

/** Plain digits also for what is very small. */
export const coordinateText = (value: Coordinate | undefined): string =>
  typeof value === 'number'
    ? value.toLocaleString('en', { useGrouping: false, maximumFractionDigits: 20 })
    : (value ?? '')

export const onlyNumberSigns = (text: string): string => typedNumber(text).replace(/[^\d.-]/g, '')

/** The number that a text begins with; 0 when it begins with none. */
export const coordinateValue = (value: Coordinate): number =>
  typeof value === 'number' ? value : Number(/^-?(?:\d+\.?\d*|\.\d+)/.exec(value)?.[0] ?? 0)

export const placeOf = ({ x, y }: TypedPoint): [x: number, y: number] => [
  coordinateValue(x),
  coordinateValue(y),
]

/** What shows is what counts: signs that make no number together change nothing. */
export function withTyped(
  row: ControlPointRow,
  side: PointSide,
  axis: keyof TypedPoint,
  text: string,
): ControlPointRow {
  const signs = onlyNumberSigns(text)
  return isNumberSoFar(signs) ? { ...row, [side]: { x: '', y: '', ...row[side], [axis]: signs } } : row
}
