export interface AppState {
  isActive(): boolean
  /** Tells when the application comes to the foreground (true) and leaves it. The answer ends it. */
  onChange(listener: (isActive: boolean) => void): () => void
}

const isActive = () => document.visibilityState === 'visible'

export const appState: AppState = {
  isActive,
  onChange(listener) {
    const changed = () => listener(isActive())
    document.addEventListener('visibilitychange', changed)
    return () => document.removeEventListener('visibilitychange', changed)
  },
}
