import { ThemeType } from '@/constants/ThemeType'
import { GLOBAL } from '@/utils/GLOBAL'
import { dark, fixed, light } from './palette'

export type Palette = typeof light & typeof fixed

/** The theme that rules when the application starts decides; a later change leaves the colours as they are. */
export const color = {
  ...(GLOBAL.ThemeType === ThemeType.DARK_THEME ? dark : light),
  ...fixed,
} as Readonly<Palette>
