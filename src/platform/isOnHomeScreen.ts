declare global {
  interface Navigator {
    /** Only iPhones and iPads have it: the page was opened from the home screen. */
    readonly standalone?: boolean
  }
}

export const isOnHomeScreen = (): boolean =>
  navigator.standalone || matchMedia('(display-mode: standalone)').matches
