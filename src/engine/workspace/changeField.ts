/** Fields are renamed and removed together with what the account's maps and scenes, and edits that can be undone, know of them. */
import type { FileService } from '@/platform/files/files'
import type { DatasetRef, FieldChanges } from '../data/types'
import type { Session } from '../session'
import { giveName } from './newNames'

export async function changeField(
  session: Session,
  files: FileService,
  ref: DatasetRef,
  name: string,
  changes: FieldChanges,
): Promise<void> {
  const former = await fieldName(session, ref, name)
  const change = () => session.data.changeField(ref, name, changes)
  if (former === changes.name) await change()
  else await giveName(session, files, { field: { of: ref, from: former, to: changes.name } }, change)
  session.dataChanged(ref.path, ref.dataset)
}

export async function removeField(
  session: Session,
  files: FileService,
  ref: DatasetRef,
  name: string,
): Promise<void> {
  const from = await fieldName(session, ref, name)
  await giveName(session, files, { field: { of: ref, from } }, () => session.data.removeField(ref, name))
  session.dataChanged(ref.path, ref.dataset)
}

/** As the dataset spells it. */
async function fieldName({ data }: Session, ref: DatasetRef, name: string): Promise<string> {
  const fields = await data.fields(ref)
  return fields.find((field) => field.name.toLowerCase() === name.toLowerCase())?.name ?? name
}
