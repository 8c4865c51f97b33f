import type { FileService } from '@/platform/files/files'
import type { SceneSession } from '../scene/types'
import type { DeviceSession } from '../session'
import { SceneTools } from './SceneTools'
import { createSceneCacheOperations } from './sceneCaches'
import { createSceneCameraOperations } from './sceneCamera'
import { createSceneClippingOperations } from './sceneClipping'
import { createSceneFileOperations } from './sceneFiles'
import { createSceneLayerOperations } from './sceneLayers'
import { createSceneMarkOperations } from './sceneMarks'
import { createSceneMeasuringOperations } from './sceneMeasuring'
import { createSceneObjectOperations } from './sceneObjects'
import { createScenePlaceOperations } from './scenePlaces'
import { createSceneTouchOperations } from './sceneTouch'

/**
 * The 3D scene. What needs the globe's library lies in `engine/scene` and comes with the first stage: these files take
 * types alone from there, and fetch more by `import('../scene/…')` when a stage is up.
 */
export function createOScene(session: DeviceSession, scene: SceneSession, files: FileService) {
  const tools = new SceneTools(scene)
  return {
    ...createSceneFileOperations(session, scene, files),
    ...createSceneLayerOperations(scene),
    ...createSceneCacheOperations(session, scene, files),
    ...createSceneObjectOperations(session, scene, files),
    ...createSceneCameraOperations(scene, files),
    ...createSceneTouchOperations(session, scene, tools),
    ...createSceneMeasuringOperations(session, scene, tools),
    ...createSceneMarkOperations(scene, tools),
    ...createSceneClippingOperations(scene, tools),
    ...createScenePlaceOperations(session, scene, tools, files),
  }
}
