export interface Platform {
  /** Every device that isn't an iPhone or iPad behaves as "android", a desktop browser too. Tests set it. */
  os: 'ios' | 'android'
}

export const platform: Platform = { os: isApple() ? 'ios' : 'android' }

function isApple(): boolean {
  const { userAgent = '', maxTouchPoints = 0 } = globalThis.navigator ?? {}
  // An iPad calls itself a Mac, but no Mac has a touch screen.
  return /iPhone|iPad/.test(userAgent) || (userAgent.includes('Macintosh') && maxTouchPoints > 1)
}
