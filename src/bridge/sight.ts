import { files } from '@/platform/files/files'
import { position } from '@/platform/position'
import { engine } from './engine'
import { loadOnce } from './loadOnce'

/** What looks at the camera's pictures. One for the services and for the views that show them. */
export const sightSession = loadOnce(async () => {
  const [session, { createSightSession }] = await Promise.all([
    engine(),
    import('@/engine/sight/createSightSession'),
  ])
  return createSightSession(session, files, position)
})
