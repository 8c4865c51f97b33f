/** Fields are renamed and removed together with what the account's maps and scenes, and edits that can be undone, know of them. */
import type { FileService } from '@/platform/files/files'
import type { DatasetRef, FieldChanges } from '../data/types'
import { forgetField } from '../document/renameField'
import type { Session } from '../session'
import { changeMapsWherePossible } from './changeMaps'
import { giveName } from './newNames'

export async function changeField(
  session: Session,
  files: FileService,
  ref: DatasetRef,
  name: string,
  changes: FieldChanges,
): Promise<void> {
  const fields = await session.data.fields(ref)
  const former = fields.find((field) => field.name.toLowerCase() === name.toLowerCase())?.name
  const change = () => session.data.changeField(ref, name, changes)
  if (former === undefined || former === changes.name) await change()
  else await giveName(session, files, { field: { of: ref, from: former, to: changes.name } }, change)
  session.dataChanged(ref.path, ref.dataset)
}

export async function removeField(
  session: Session,
  files: FileService,
  ref: DatasetRef,
  name: string,
): Promise<void> {
  await session.data.removeField(ref, name)
  await changeMapsWherePossible(session, files, (document) => forgetField(document, ref, name))
  session.dataChanged(ref.path, ref.dataset)
}
