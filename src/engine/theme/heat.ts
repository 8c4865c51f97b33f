/*
 * Shows how densely points lie, working from their counts and not from a field. The legend has two
 * samples, the first and last colour of the scheme.
 */
import { number } from '../document/shape'
import { plainSample } from './classLegend'
import { schemeKind } from './classShapes'
import { paintHeat } from './paintHeat'
import type { ThemeKind } from './ThemeKind'
import type { HeatTheme } from './types'

export const heat: ThemeKind<HeatTheme> = {
  code: 0,
  shape: { radius: number, blur: number, weight: number, scheme: schemeKind },
  fields: () => [],
  needs: 'counts',
  paintCounts: paintHeat,
  legend: ({ scheme: { colors } }) => [plainSample('min', colors[0]), plainSample('max', colors.at(-1))],
}
