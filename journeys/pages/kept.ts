/*
 * Puts `kept` on the global object, whose one method opens a datasource file of the current
 * account and turns its datasets into plain objects that can be compared.
 */
import { engine } from '../../src/bridge/engine'

/** What one of the guest's datasources keeps, dataset by dataset: objects with their values, without system fields. */
async function objectsIn(datasource: string) {
  const { data, account } = await engine()
  const path = `${account}/Data/Datasource/${datasource}.pqb`
  await data.openDatasource(path)
  const { datasets } = await data.datasource(path)
  const found = datasets.map(async ({ name }) => {
    const ref = { path, dataset: name }
    // One page of at most 1000 rows is read; objects beyond that are not in the result.
    const { rows } = await data.records(ref, { page: 0, size: 1000 })
    // The first column of a row is the object's id, which is turned into a number to ask for the
    // features.
    const features = await data.features(
      ref,
      rows.map(([id]) => Number(id)),
    )
    // Values become strings, and null or a missing one becomes ''. An object without geometry gets
    // an undefined `kind`.
    const objects = features.map(({ geometry, values }) => ({
      kind: geometry?.type,
      places: geometry?.coordinates as unknown,
      values: Object.fromEntries(Object.entries(values).map(([key, value]) => [key, String(value ?? '')])),
    }))
    return [name, objects] as const
  })
  return Object.fromEntries(await Promise.all(found))
}

const kept = { objectsIn }
export type Kept = typeof kept
Object.assign(globalThis, { kept })
