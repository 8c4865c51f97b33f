import type { LanguagePack } from '@/language'
import { words } from '@/language'

/** Lengths count tenths of a millimetre; angles 10^9 and the angle in units of 10^-8 radian. */
const units: Record<number, keyof LanguagePack['Convert_Unit']> = {
  10: 'MILIMETER',
  11: 'SQUAREMILIMETER',
  100: 'CENTIMETER',
  101: 'SQUARECENTIMETER',
  254: 'INCH',
  255: 'SQUAREINCH',
  1000: 'DECIMETER',
  1001: 'SQUAREDECIMETER',
  3048: 'FOOT',
  3049: 'SQUAREFOOT',
  9144: 'YARD',
  9145: 'SQUAREYARD',
  10000: 'METER',
  10001: 'SQUAREMETER',
  10000000: 'KILOMETER',
  10000001: 'SQUAREKILOMETER',
  16090000: 'MILE',
  16090001: 'SQUAREMILE',
  1000000485: 'SECOND',
  1000029089: 'MINUTE',
  1001745329: 'DEGREE',
  1100000000: 'RADIAN',
}

/** Empty for a unit that has no name here. */
export function getUnitName(code: number): string {
  const unit = units[code]
  return unit ? words().Convert_Unit[unit] : ''
}
