import { createEvents } from '@/engine/session/events'

/** All that the engine and its services tell the application, by event name. */
export const events = createEvents()
