import { appState } from '@/platform/appState'
import { platform } from '@/platform/platform'

/** On iOS a camera stops while the application is in the background. */
export function followForeground(begin: () => void, end: () => void): () => void {
  if (platform.os !== 'ios') return () => {}
  let wasActive: boolean | undefined
  return appState.onChange((isActive) => {
    if (isActive === wasActive) return
    wasActive = isActive
    if (isActive) begin()
    else end()
  })
}
