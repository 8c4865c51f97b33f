import type { FileService } from '@/platform/files/files'
import type { SceneDocument } from '../scene/types'
import type { DeviceSession } from '../session'
import { findScene, listedScenes, writeScene } from './sceneShelf'

/** Changes every saved scene of the account, and by the event "scenesChanged" the open one, because their data have changed. */
export async function changeScenes(
  session: DeviceSession,
  files: FileService,
  next: (document: SceneDocument) => SceneDocument,
): Promise<void> {
  session.events.emit('scenesChanged', next)
  for (const name of await listedScenes(files, session.account)) {
    try {
      const found = await findScene(files, session.account, name)
      const changed = found && next(found.document)
      if (changed && changed !== found.document) await writeScene(files, found.workspace, changed)
    } catch (error) {
      // One scene that can't be read mustn't keep the others from following.
      console.warn(`The scene ${name} stays as it was: ${(error as Error).message}`)
    }
  }
}
