export interface Network {
  /** False: there surely is no network. True: there is one, though a server may still not answer. */
  isReachable(): boolean
  /** The answer ends it. */
  onChange(listener: (isReachable: boolean) => void): () => void
}

export const network: Network = {
  isReachable: () => navigator.onLine,
  onChange(listener) {
    const changed = () => listener(navigator.onLine)
    addEventListener('online', changed)
    addEventListener('offline', changed)
    return () => {
      removeEventListener('online', changed)
      removeEventListener('offline', changed)
    }
  },
}
