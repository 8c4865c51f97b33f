/** Colour themes of the interface. */
export const ThemeType = {
  DARK_THEME: 'darkTheme',
  LIGHT_THEME: 'lightTheme',
} as const

export type ThemeType = (typeof ThemeType)[keyof typeof ThemeType]
