/*
 * Ties together how a theme of symbols sized by one field is stored, read, painted and explained.
 */
import { ThemeType } from '../codes/ThemeType'
import { color, number, orNull, text, word } from '../document/shape'
import { paintGraduatedSymbols } from './paintGraduatedSymbols'
import type { ThemeKind } from './ThemeKind'
import { type GraduatedSymbolTheme, growths } from './types'

export const graduatedSymbol: ThemeKind<GraduatedSymbolTheme> = {
  code: ThemeType.GRADUATEDSYMBOL,
  shape: {
    ...{ field: text, base: number, growth: word(growths) },
    ...{ size: number, symbol: number, color: orNull(color) },
  },
  fields: ({ field }) => [field],
  needs: 'foremost',
  paint: paintGraduatedSymbols,
  // A single sample stands for all sizes: with a base of 500 it is titled "= 500" and drawn at
  // `size`.
  legend: ({ base, size, symbol, color }) => [
    { title: `= ${base}`, look: { marker: { size, symbol, color } }, sample: 'marker' },
  ],
}
