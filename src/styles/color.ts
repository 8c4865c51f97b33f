import { dark, fixed, light } from './palette'

export type Palette = typeof light & typeof fixed

export const paletteOf = (theme?: string) =>
  ({ ...(theme === 'darkTheme' ? dark : light), ...fixed }) as Readonly<Palette>

export const color = paletteOf()
