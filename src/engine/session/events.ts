/*
 * Keeps one set of listeners for each event name, made at the first `on`; an event told before
 * that reaches nobody and is lost.
 */
import { createListeners, type Listeners } from '@/platform/listeners'
import type { Events } from '../session'

export function createEvents(): Events {
  const listeners = new Map<string, Listeners<never>>()
  return {
    emit(event, payload) {
      listeners.get(event)?.tell(payload as never)
    },
    on(event, listener) {
      const all = listeners.get(event) ?? createListeners<never>(`"${event}"`)
      listeners.set(event, all)
      return all.add(listener)
    },
  }
}
