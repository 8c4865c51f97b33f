import type { FileService } from '@/platform/files/files'
import type { SceneSession } from '../scene/types'
import type { DeviceSession } from '../session'
import { createSceneCameraOperations } from './sceneCamera'
import { createSceneFileOperations } from './sceneFiles'
import { createSceneLayerOperations } from './sceneLayers'

/**
 * The 3D scene. What needs the globe's library lies in `engine/scene` and comes with the first stage: these files take
 * types alone from there, and fetch more by `import('../scene/…')` when a stage is up.
 */
export function createOScene(session: DeviceSession, scene: SceneSession, files: FileService) {
  return {
    ...createSceneFileOperations(session, scene, files),
    ...createSceneLayerOperations(scene),
    ...createSceneCameraOperations(scene, files),
  }
}
