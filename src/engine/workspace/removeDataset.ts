import type { FileService } from '@/platform/files/files'
import type { DatasetRef } from '../data/types'
import { withoutDataset } from '../document/layersShowing'
import { droppedFilesOf } from '../media/DroppedFiles'
import { removeNetworksOf } from '../roads/networkFiles'
import type { Session } from '../session'
import { datasetGone } from '../session/lastingRef'

/**
 * Deletes a dataset with all that is nothing without it: its photos, its road networks, and its layers in the open map, which no
 * undo brings back. Saved maps keep theirs: data that come in again under the same name find their look there.
 */
export async function removeDataset(session: Session, files: FileService, ref: DatasetRef): Promise<void> {
  await droppedFilesOf(session).noteDataset(ref)
  await session.data.deleteDataset(ref.path, ref.dataset)
  await removeNetworksOf(ref, session.account, files)
  if (session.document) session.change((document) => withoutDataset(document, ref), { silent: true })
  session.dataChanged(ref.path, ref.dataset)
  datasetGone(session, ref)
}
