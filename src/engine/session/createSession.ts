import type { Remote } from '@/platform/worker/channel'
import type { DataService } from '../data/types'
import type { Session } from '../session'
import { createDeviceSession } from './createDeviceSession'
import { createMapSession } from './createMapSession'
import { createEvents } from './events'

export function createSession(data: Remote<DataService>, events = createEvents()): Session {
  const map = createMapSession(events)
  const device = createDeviceSession(data, events, map)
  // Both halves answer some fields anew each time they are asked, so these are not copied.
  return Object.defineProperties(device, Object.getOwnPropertyDescriptors(map)) as Session
}
