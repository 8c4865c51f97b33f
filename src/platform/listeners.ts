export interface Listeners<Payload = void> {
  /** The answer ends it. A function that is added twice is one listener. */
  add(listener: (payload: Payload) => void): () => void
  /** One listener's fault keeps the news neither from the others nor from whoever tells them. */
  tell(payload: Payload): void
  readonly size: number
}

/** Those who want to hear of something. What they are told of is named for the log. */
export function createListeners<Payload = void>(news = 'a change'): Listeners<Payload> {
  const all = new Set<(payload: Payload) => void>()
  return {
    add(listener) {
      all.add(listener)
      return () => void all.delete(listener)
    },
    tell(payload) {
      for (const listener of [...all]) {
        // An earlier one may have ended it.
        if (!all.has(listener)) continue
        try {
          listener(payload)
        } catch (error) {
          console.error(`A listener to ${news} failed`, error)
        }
      }
    },
    get size() {
      return all.size
    },
  }
}
