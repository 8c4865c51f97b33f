/** Answers true when it has done what the key asks for. */
export type BackListener = () => boolean

export interface BackKey {
  /**
   * Asks the listener at every press; the youngest is asked first, until one answers true. When none does, the
   * application is left. The answer ends it.
   */
  listen(listener: BackListener): () => void
}

const listeners = new Set<BackListener>()
const inside = 'quorvi-inside'

export const backKey: BackKey = {
  listen(listener) {
    if (listeners.size === 0) {
      addEventListener('popstate', pressed)
      for (const touch of touches) addEventListener(touch, stepInside)
    }
    listeners.add(listener)
    return () => listeners.delete(listener)
  },
}

// Browsers pass over entries that a page made before the user first touched it.
const touches = ['pointerup', 'keydown'] as const

/**
 * The back step of browser and device leaves a page, unless an entry of the page's own history lies behind it. So
 * we stand on a second entry; the step leads to the first, and we go forward again.
 */
function stepInside(): void {
  for (const touch of touches) removeEventListener(touch, stepInside)
  if (history.state !== inside) history.pushState(inside, '')
}

function pressed(): void {
  if (history.state === inside) return
  const isDone = [...listeners].reverse().some((listener) => listener())
  if (isDone) history.forward()
  else history.back()
}
