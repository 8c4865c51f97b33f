import { loadOnce } from './loadOnce'

/** The open scene. One for the services and for the view that shows it. */
export const sceneSession = loadOnce(async () =>
  (await import('@/engine/session/createSceneSession')).createSceneSession(),
)
