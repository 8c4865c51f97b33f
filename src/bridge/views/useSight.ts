/*
 * Gives undefined until the shared loading has finished, so callers must be able to render without
 * a session; a failure is logged and leaves it undefined.
 */
import { useEffect, useState } from 'react'
import type { SightSession } from '@/engine/sight/createSightSession'
import { sightSession } from '../sight'

/** What looks at the camera's pictures, once it is loaded. */
export function useSight(): SightSession | undefined {
  const [sight, setSight] = useState<SightSession>()
  useEffect(() => {
    let isWanted = true
    sightSession().then(
      (loaded) => isWanted && setSight(loaded),
      (error) => console.error(`The camera can't come up: ${error}`),
    )
    return () => {
      isWanted = false
    }
  }, [])
  return sight
}
