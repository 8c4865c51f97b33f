import type { FileService } from '@/platform/files/files'
import { fileNameOf } from '@/platform/files/safeName'
import type { MapDocument } from '../document/types'
import type { Session } from '../session'
import { mapFile, readSavedMap, readSidecar, writeSavedMap } from './savedMap'

/**
 * Changes the open map and every saved one of the account, because something has changed that they show. It is nothing that
 * the user did to a map: no undo takes it back, and nobody is asked to save it. Changes of maps that nobody has saved yet
 * follow by the event "mapsChanged".
 */
export async function changeMaps(
  session: Session,
  files: FileService,
  next: (document: MapDocument) => MapDocument,
): Promise<void> {
  if (session.document) session.change(next, { silent: true })
  session.events.emit('mapsChanged', next)
  await changeSavedMaps(files, session.account, next)
}

async function changeSavedMaps(
  files: FileService,
  account: string,
  next: (document: MapDocument) => MapDocument,
): Promise<void> {
  const folder = mapFile(account, '').replace(/\/[^/]*$/, '')
  if (!(await files.exists(folder))) return
  for (const { name, path } of await files.list(folder)) {
    if (!/\.xml$/i.test(name)) continue
    try {
      const document = { ...(await readSavedMap(files, path)), name: fileNameOf(name.replace(/\.xml$/i, '')) }
      const changed = next(document)
      if (changed !== document) await writeSavedMap(files, account, changed, await readSidecar(files, path))
    } catch (error) {
      // One map that can't be read mustn't keep the others from following.
      console.warn(`The map ${name} stays as it was: ${(error as Error).message}`)
    }
  }
}
