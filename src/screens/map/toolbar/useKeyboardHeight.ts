import { useSyncExternalStore } from 'react'

function subscribe(listener: () => void) {
  window.visualViewport?.addEventListener('resize', listener)
  return () => window.visualViewport?.removeEventListener('resize', listener)
}

/** How much of the page a keyboard covers. Most browsers make the page lower in place of that: 0 then. */
const covered = () => {
  const view = window.visualViewport
  return view && view.scale === 1
    ? Math.max(0, Math.round(window.innerHeight - view.height - view.offsetTop))
    : 0
}

export const useKeyboardHeight = () => useSyncExternalStore(subscribe, covered)
