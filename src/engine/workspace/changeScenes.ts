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
  await changeSavedScenes(files, session.account, next)
}

/** Rejects when one of them can't be written; the others are changed all the same. */
export async function changeSavedScenes(
  files: FileService,
  account: string,
  next: (document: SceneDocument) => SceneDocument,
): Promise<void> {
  const faults: unknown[] = []
  for (const name of await listedScenes(files, account)) {
    const found = await findScene(files, account, name).catch((error: Error) =>
      console.warn(`The scene ${name} stays as it was: ${error.message}`),
    )
    const changed = found && next(found.document)
    if (changed && changed !== found.document)
      await writeScene(files, found.workspace, changed).catch((error: unknown) => faults.push(error))
  }
  if (faults.length > 0) throw faults[0]
}
