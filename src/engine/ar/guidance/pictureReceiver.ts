import type { Fix, Position } from '@/platform/position'
import type { ArSession } from '../types'

/** Milliseconds between two positions. */
const beat = 500

/** Positions out of a session that finds its way in the room: inside a building no satellite tells them. */
export function pictureReceiver(session: ArSession): Position {
  const now = (): Fix => {
    const { lon, lat } = session.toMap(session.here())
    return { longitude: lon, latitude: lat, accuracy: 1, time: Date.now() }
  }
  return {
    current: async () => now(),
    watch(listener) {
      const timer = setInterval(() => listener(now()), beat)
      return () => clearInterval(timer)
    },
  }
}
