import type { SightSession } from '@/engine/sight/createSightSession'
import { files } from '@/platform/files/files'
import { engine } from './engine'

let started: Promise<SightSession> | undefined

/** What looks at the camera's pictures. One for the services and for the views that show them. */
export function sightSession(): Promise<SightSession> {
  started ??= Promise.all([engine(), import('@/engine/sight/createSightSession')]).then(
    ([session, { createSightSession }]) => createSightSession(session, files),
  )
  return started
}
