import type { ArEventName } from '@/engine/codes/ArEvent'
import type { EventName } from '@/engine/codes/EventConst'
import { events } from './events'

export interface Subscription {
  remove(): void
}

export function subscribe<Payload>(
  event: EventName | ArEventName,
  listener: ((payload: Payload) => void) | undefined,
): Subscription {
  return { remove: events.on(event, (payload: Payload) => listener?.(payload)) }
}
