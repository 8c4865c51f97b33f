/*
 * Ties together how a theme of dots is stored, which field it reads, how it is painted and its
 * legend: a single marker that looks like the theme's own and is titled with `value`.
 */
import { ThemeType } from '../codes/ThemeType'
import { color, number, orNull, text } from '../document/shape'
import { paintDots } from './paintDots'
import type { ThemeKind } from './ThemeKind'
import type { DotDensityTheme } from './types'

export const dotDensity: ThemeKind<DotDensityTheme> = {
  code: ThemeType.DOTDENSITY,
  shape: { field: text, value: number, size: number, symbol: number, color: orNull(color) },
  fields: ({ field }) => [field],
  needs: 'none',
  paint: paintDots,
  legend: ({ value, size, symbol, color }) => [
    { title: `= ${value}`, look: { marker: { size, symbol, color } }, sample: 'marker' },
  ],
}
