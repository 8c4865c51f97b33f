import { DataError } from '@/engine/data/DataError'
import type { DataService, DatasetRef, Field } from '@/engine/data/types'
import type { Remote } from '@/platform/worker/channel'

type Data = Remote<DataService>
/** What a field is called from now on; null leaves it out. */
type Keep = (field: Field, place: number) => string | null

/** Refuses a dataset for a result that holds anything: its objects may lie in another system. */
export async function refuseFilled(data: Data, ref: DatasetRef): Promise<void> {
  if ((await data.dataset(ref)).count > 0) throw new DataError('Exists', `${ref.dataset} isn't empty`)
}

/** Takes in the objects of another dataset of the same kind and system, and those of its fields that are missing. */
export async function takeIn(
  data: Data,
  into: DatasetRef,
  from: DatasetRef,
  keep: Keep = ({ name }) => name,
): Promise<void> {
  const known = new Set((await data.fields(into)).map(({ name }) => name.toLowerCase()))
  const fields: Record<string, string> = {}
  for (const [place, field] of (await data.fields(from)).filter(({ system }) => !system).entries()) {
    const name = keep(field, place)
    if (name === null) continue
    if (!known.has(name.toLowerCase())) await data.addField(into, { ...field, name })
    fields[name] = field.name
  }
  await data.appendDatasets(into, [{ ...from, fields }])
}

/**
 * Moves what an analysis has made into an empty dataset that a caller has prepared for it. Where it lies, the result says.
 */
export async function intoPrepared(
  data: Data,
  into: DatasetRef,
  made: DatasetRef,
  keep?: Keep,
): Promise<void> {
  await data.openDatasource(made.path)
  try {
    const { crs, type } = await data.dataset(made)
    const target = await data.dataset(into)
    if (target.type !== type)
      throw new DataError('WrongKind', `${into.dataset} can't take what was made of ${made.dataset}`)
    await data.setSystem(into, crs)
    await takeIn(data, into, made, keep)
  } finally {
    await data.closeDatasource(made.path)
  }
}
