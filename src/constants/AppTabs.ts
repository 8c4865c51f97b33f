/** The main tabs. */
export const AppTabs = {
  Home: 'Home',
  Friend: 'Friend',
  Find: 'Find',
  Mine: 'Mine',
} as const

/**
 * The union of the four values, derived from the object.
 */
export type AppTabs = (typeof AppTabs)[keyof typeof AppTabs]
