import type { View } from 'react-native'

/** Else a quick finger flings, and the browser takes the next tap, on a button, for the end of that. */
export function keepFromFlinging(area: View | null) {
  const element = area as unknown as HTMLElement | null
  const prevent = (event: TouchEvent) => event.preventDefault()
  element?.addEventListener('touchmove', prevent, { passive: false })
  return () => element?.removeEventListener('touchmove', prevent)
}
