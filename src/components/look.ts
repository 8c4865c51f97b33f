import { ThemeType } from '@/constants/ThemeType'
import { color } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'

/** As with the palette, the theme that rules when the application starts decides. */
export const isDark = GLOBAL.ThemeType === ThemeType.DARK_THEME

const light = {
  surface: color.white,
  ink: color.themeText2,
  /** Text that steps back. */
  quiet: color.section_bg,
  /** What stands in a field that is still empty. */
  hint: color.image_bg_white,
  line: color.gray3,
  /** The ground of what a finger holds down. */
  held: color.infoBg,
  /** Text of faults and counts. */
  alarm: color.red1,
}

const dark: typeof light = {
  surface: color.theme,
  ink: color.themeText,
  quiet: color.gray6,
  hint: color.themePlaceHolder,
  line: color.border,
  held: color.subTheme,
  alarm: color.pink,
}

/** What the shared components are painted with. Icons of the theme show well on `surface`. */
export const look = isDark ? dark : light

/** Of a field to type in: its frame is seen in the sun, too. */
export const fieldLook = { borderWidth: 1, borderColor: color.bgG, borderRadius: 8, color: look.ink }
