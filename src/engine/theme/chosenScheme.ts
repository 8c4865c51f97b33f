/*
 * Turns the colour terms of callers into a scheme, and converts colours between hex text and red,
 * green and blue parts. A list of the caller's own colours goes before any name. A name is looked
 * up among the gradient types first, then among the schemes of the theme's family.
 */
import { ColorGradientType } from '../codes/ColorGradientType'
import { channelsOf, colorSchemes, hexOf } from './colorSchemes'
import { rampOf } from './rampOf'
import type { ColorScheme } from './types'

interface Rgb {
  r: number
  g: number
  b: number
}

/** Under which names callers give the name of a scheme. */
const keys = {
  unique: ['ColorScheme', 'GridUniqueColorScheme'],
  range: ['ColorScheme', 'GridRangeColorScheme'],
  graph: ['GraphColorType'],
  heatMap: ['HeatmapColorScheme', 'ColorType'],
} as const

/** The scheme that callers name, or their own colours. Undefined when they say nothing of colours. */
export function chosenScheme(
  family: keyof typeof keys,
  terms: Readonly<Record<string, unknown>>,
): ColorScheme | undefined {
  if (Array.isArray(terms.Colors)) return ownScheme(family, terms.Colors)
  // The first key that has a value wins, so ColorScheme goes before GridUniqueColorScheme.
  const name = keys[family].map((key) => terms[key]).find((value) => value !== undefined)
  // Whoever defines colours class by class keeps those there are.
  if (name === undefined || name === 'USER_DEFINE') return undefined
  if (Object.hasOwn(ColorGradientType, String(name)))
    return rampOf(ColorGradientType[name as keyof typeof ColorGradientType])
  const schemes: Readonly<Record<string, ColorScheme>> = colorSchemes[family]
  // Own keys alone count, so that an inherited name such as "toString" ends in this error and not
  // in a function.
  if (!Object.hasOwn(schemes, String(name))) throw new Error(`There is no colour scheme "${name}"`)
  return schemes[String(name)]
}

function ownScheme(family: keyof typeof keys, colors: readonly Rgb[]): ColorScheme {
  if (colors.length === 0) throw new Error('A colour scheme has colours')
  const isMixed = family === 'range' || family === 'heatMap'
  return { kind: isMixed ? 'ordered' : 'distinct', colors: colors.map(writtenRgb) }
}

export function writtenRgb({ r, g, b }: Rgb): string {
  const parts = [r, g, b].map(Number)
  // A missing part has become NaN, which fails both comparisons and so throws too; the text "255"
  // passes as 255.
  if (!parts.every((part) => part >= 0 && part <= 255)) throw new Error('A colour has parts from 0 to 255')
  return hexOf(parts).toUpperCase()
}

export function rgbOf(color: string): Rgb {
  const [r, g, b] = channelsOf(color)
  return { r: r!, g: g!, b: b! }
}
