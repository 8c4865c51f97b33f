import { CursorType, type Dataset, type DatasetVector, type Recordset } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { showOutcome } from '@/utils/whyFailed'
import { vectorOf } from './datasources'

export interface ObjectPlace {
  dataset?: Dataset | DatasetVector
  /** Holds the object, perhaps among others. */
  recordset?: Recordset
  /** Where it is looked for first. */
  index?: number
}
type Values = Parameters<Recordset['setFieldValuesByNames']>[0]

/** Writes values into the object with this number and says how it went. No other object ever gets them. */
export async function writeObject(
  { dataset, recordset, index = 0 }: ObjectPlace,
  id: number,
  values: Values,
): Promise<boolean> {
  const own = recordset ? undefined : await (await vectorOf(dataset))?.getRecordset(false, CursorType.DYNAMIC)
  const records = recordset ?? own
  const isThere = records && (await standAt(records, id, index))
  const isWritten = Boolean(isThere && (await records.setFieldValuesByNames(values)))
  await own?.dispose()
  const { EDITED, NOT_EDITED } = words().Workspace_Pages
  await tellOutcome(isWritten, [EDITED, NOT_EDITED], dataset ?? (await recordset?.getDataset()))
  return isWritten
}

/** Where nothing was written because the dataset is locked, its user hears so. */
export async function tellOutcome(
  isDone: boolean,
  [done, failed]: readonly [done: string, failed: string],
  dataset: Dataset | DatasetVector | undefined,
): Promise<void> {
  if (isDone) return Toast.show(done)
  const isLocked = dataset && 'isReadOnly' in dataset && (await dataset.isReadOnly())
  showOutcome(failed, isLocked ? words().Application.DATA_LOCKED : '')
}

/** The number of the object at which a record set stands; not a number beyond the last one. */
export const presentId = async (records?: Recordset): Promise<number> =>
  Number((await records?.getFieldInfo())?.find(({ name }) => name.toLowerCase() === 'ovid')?.value)

/** A record set may stand at another object, and places change when objects are deleted. */
async function standAt(records: Recordset, id: number, index: number): Promise<boolean> {
  const isHere = async () => (await presentId(records)) === id
  await records.moveFirst()
  for (let place = 0; place < index; place++) await records.moveNext()
  if (await isHere()) return true
  for (await records.moveFirst(); (await records.isEOF()) === false; await records.moveNext())
    if (await isHere()) return true
  return false
}

/** What pages show of a value: long whole numbers as their digits, and bytes not at all. */
export const shownValue = (value: Values[string]) =>
  typeof value === 'bigint' ? String(value) : typeof value === 'object' ? null : value
