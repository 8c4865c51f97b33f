/** Fields are renamed and removed together with what the account's maps and scenes, and edits that can be undone, know of them. */
import type { FileService } from '@/platform/files/files'
import type { DatasetRef, FieldChanges } from '../data/types'
import { forgetField, renameField } from '../document/renameField'
import { renameSceneField } from '../document/sceneData'
import { noteFieldName } from '../edit/fieldNames'
import type { Session } from '../session'
import { changeMaps } from './changeMaps'
import { changeScenes } from './changeScenes'

export async function changeField(
  session: Session,
  files: FileService,
  ref: DatasetRef,
  name: string,
  changes: FieldChanges,
): Promise<void> {
  const fields = await session.data.fields(ref)
  await session.data.changeField(ref, name, changes)
  const former = fields.find((field) => field.name.toLowerCase() === name.toLowerCase())!.name
  if (former !== changes.name) {
    noteFieldName(session, ref, former, changes.name)
    await changeMaps(session, files, (document) => renameField(document, ref, former, changes.name))
    await changeScenes(session, files, (document) => renameSceneField(document, ref, former, changes.name))
  }
  session.dataChanged(ref.path, ref.dataset)
}

export async function removeField(
  session: Session,
  files: FileService,
  ref: DatasetRef,
  name: string,
): Promise<void> {
  await session.data.removeField(ref, name)
  await changeMaps(session, files, (document) => forgetField(document, ref, name))
  session.dataChanged(ref.path, ref.dataset)
}
