import { number } from '../document/shape'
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
  legend: () => [],
}
