/*
 * Ties a listener to an engine event and wraps the function that ends this as `remove`.
 */
import type { EventName, EventTable } from '@/engine/session/eventTable'
import { events } from './events'

export interface Subscription {
  remove(): void
}

export function subscribe<Name extends EventName>(
  event: Name,
  listener: ((payload: EventTable[Name]) => void) | undefined,
): Subscription {
  // Without a listener the subscription is still made, and its events do nothing.
  return { remove: events.on(event, (payload) => listener?.(payload)) }
}
