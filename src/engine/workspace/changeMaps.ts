import { allDone } from '@/platform/allDone'
import type { FileService } from '@/platform/files/files'
import type { MapDocument } from '../document/types'
import type { Session } from '../session'
import { followed } from '../session/followed'
import { changeSavedMap, savedMaps } from './savedMap'

/**
 * Changes the open map and every saved one of the account, because something has changed that they show. It is nothing that
 * the user did to a map: no undo takes it back, and nobody is asked to save it. Changes of maps that nobody has saved yet
 * follow by the event "mapsChanged". Rejects when one of them can't be written; the others are changed all the same.
 */
export async function changeMaps(
  session: Session,
  files: FileService,
  next: (document: MapDocument) => MapDocument,
): Promise<void> {
  if (session.document) session.change(next, { silent: true })
  const unsaved = followed((following) => session.events.emit('mapsChanged', { next, ...following }))
  await allDone([unsaved, changeSavedMaps(files, session.account, next)])
}

/** For what goes on without it: a map that can't be written stays as it was. */
export const changeMapsWherePossible = (...change: Parameters<typeof changeMaps>): Promise<void> =>
  changeMaps(...change).catch((error: unknown) => console.warn(`A map stays as it was: ${error}`))

export async function changeSavedMaps(
  files: FileService,
  account: string,
  next: (document: MapDocument) => MapDocument,
): Promise<void> {
  const faults: unknown[] = []
  for (const path of await savedMaps(files, account))
    await changeSavedMap(files, path, next).catch((error: unknown) => faults.push(error))
  if (faults.length > 0) throw faults[0]
}
