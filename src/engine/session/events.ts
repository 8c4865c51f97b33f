import type { Events } from '../session'

export function createEvents(): Events {
  const listeners = new Map<string, Set<(payload: never) => void>>()
  return {
    emit(event, payload) {
      for (const listener of [...(listeners.get(event) ?? [])]) {
        try {
          listener(payload as never)
        } catch (error) {
          // One listener's fault must not keep the news from the others.
          console.error(`A listener of "${event}" failed`, error)
        }
      }
    },
    on(event, listener) {
      const all = listeners.get(event) ?? new Set()
      listeners.set(event, all.add(listener))
      return () => all.delete(listener)
    },
  }
}
