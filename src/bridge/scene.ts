import type { SceneSession } from '@/engine/scene/types'

let started: Promise<SceneSession> | undefined

/** The open scene. One for the services and for the view that shows it. */
export function sceneSession(): Promise<SceneSession> {
  started ??= import('@/engine/session/createSceneSession').then(({ createSceneSession }) =>
    createSceneSession(),
  )
  return started
}
