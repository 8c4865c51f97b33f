/*
 * Turns the code of a colour ramp into its list of colours, going from code to name and from name
 * to colours. An unknown code throws.
 */
import { ColorGradientType } from '../codes/ColorGradientType'
import type { ColorScheme } from './types'

const ends: Record<string, string> = {
  BLACK: '#000000',
  WHITE: '#FFFFFF',
  RED: '#E02020',
  GREEN: '#1E9E3A',
  BLUE: '#1E50D0',
  YELLOW: '#FFE030',
  PINK: '#F060B0',
  CYAN: '#20C0D0',
}
/**
 * Names that don't split into two of the `ends`; they are looked up first.
 */
const others: Record<string, string[]> = {
  RAINBOW: ['#1E50D0', '#20C0D0', '#1E9E3A', '#FFE030', '#E02020'],
  GREENORANGEVIOLET: ['#1E9E3A', '#F09020', '#8040C0'],
  TERRAIN: ['#2E7D4F', '#D9C77A', '#9A6B3F', '#F4F4F4'],
  SPECTRUM: ['#8040C0', '#1E50D0', '#1E9E3A', '#FFE030', '#F09020', '#E02020'],
}

/** The colours of a ramp, which most codes name by its two ends. */
export function rampOf(code: number): ColorScheme {
  const [name = ''] = Object.entries(ColorGradientType).find(([, each]) => each === code) ?? []
  // Both halves must be known: YELLOWRED would split into YELLOW and RED, while a single colour
  // name leaves no second half and fails.
  const first = Object.keys(ends).find((end) => name.startsWith(end) && name.slice(end.length) in ends)
  const colors = others[name] ?? (first && [ends[first]!, ends[name.slice(first.length)]!])
  if (!colors) throw new Error(`There is no colour ramp ${code}`)
  return { kind: 'ordered', colors }
}
