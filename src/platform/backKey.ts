/** Answers true when it has done what the key asks for. */
export type BackListener = () => boolean

export interface BackKey {
  /**
   * Asks the listener at every press; the youngest is asked first, until one answers true. When none does, the
   * application is left. The answer ends it.
   */
  listen(listener: BackListener): () => void
  /** The same for what lies over a page: on a keyboard, Escape closes it, too. */
  listenOverPage(listener: BackListener): () => void
  /** Whoever leaves a page in another way than by the key is asked the same. False: nobody had anything to do. */
  press(): boolean
}

const listeners = new Set<BackListener>()
const overPage = new Set<BackListener>()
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
  listenOverPage(listener) {
    if (overPage.size === 0) addEventListener('keydown', closeByKey)
    overPage.add(listener)
    const end = backKey.listen(listener)
    return () => {
      end()
      overPage.delete(listener)
      if (overPage.size === 0) removeEventListener('keydown', closeByKey)
    }
  },
  press: () => ask(listeners),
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

const ask = (those: Set<BackListener>) =>
  [...those].reverse().some((listener) => {
    try {
      return listener()
    } catch (error) {
      console.error('A listener to the back key failed', error)
      // The press was meant for it: what lies below stays open, and so does the application.
      return true
    }
  })

/** A dialog or a field that has the key to itself prevents its default. */
function closeByKey(event: KeyboardEvent): void {
  if (event.key !== 'Escape' || event.repeat || event.isComposing || event.defaultPrevented) return
  if (ask(overPage)) event.preventDefault()
}

function pressed(): void {
  if (history.state === inside) return
  const isDone = ask(listeners)
  if (isDone) history.forward()
  else history.back()
}
