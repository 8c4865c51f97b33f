/*
 * Keeps a value read from the map up to date. Once the engine is there, it asks for a first
 * reading, and for another, paced, after a new document or one of the listed events.
 */
import { useEffect, useState } from 'react'
import { engine } from '@/bridge/engine'
import { EventConst } from '@/engine/codes/EventConst'
import type { Session } from '@/engine/session'
import { paced } from '@/engine/view/paced'

const changes = [
  'viewReplaced',
  'chartsChanged',
  EventConst.MAP_SCALEVIEW_CHANGE,
  EventConst.IS_FLOOR_HIDDEN,
] as const

/** What `read` says of the map on the screen, and says anew when the map shows something else. It stays the same function. */
export function useMapReading<Reading>(
  read: (session: Session) => Promise<Reading | undefined>,
): Reading | undefined {
  // Undefined until the first reading arrives. A failed reading only warns and leaves the last
  // value standing.
  const [reading, setReading] = useState<Reading>()
  useEffect(() => {
    // Checked after each wait: the component may unmount, or `read` may change, while the engine
    // or a reading is still pending, and a late answer must not replace a newer one.
    let isGone = false
    let ends: (() => void)[] = []
    const start = async () => {
      const session = await engine()
      if (isGone) return
      const tell = paced(() => {
        if (isGone) return
        read(session).then(
          (next) => isGone || setReading(next),
          (error: unknown) => console.warn(`The map can't be read: ${error}`),
        )
      }, 320)
      ends = [session.onDocument(tell), ...changes.map((event) => session.events.on(event, tell))]
      tell()
    }
    void start()
    return () => {
      isGone = true
      for (const end of ends) end()
    }
  }, [read])
  return reading
}
