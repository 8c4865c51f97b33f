import { DataError } from './DataError'
import { formChanges } from './geopackage/formChanges'
import { ownTables } from './geopackage/schema'
import type { Database } from './storage/Database'
import type { DataStore } from './storage/DataHandle'
import { StoredDatabase } from './storage/StoredDatabase'

const blockSize = 2 ** 22

/** Where a file is kept as it was in each former form. These go wherever it goes. */
export const formerFiles = (path: string, changes = formChanges): string[] =>
  changes.map((_, place) => `${path}.form${place + 1}`)

/** Opens a data file in the form of today. One of an earlier version is kept as it was, then changed all at once. */
export async function openInForm(
  store: DataStore,
  path: string,
  changes = formChanges,
): Promise<StoredDatabase> {
  const found = await StoredDatabase.open(store, path)
  let form: number
  try {
    form = formOf(found.db) ?? changes.length + 1
  } catch (error) {
    await found.close()
    throw error
  }
  if (form === changes.length + 1) return found
  await found.close()
  if (form > changes.length) throw new DataError('WrongKind', `${path} was made by a later version`)

  await copy(store, path, formerFiles(path, changes)[form - 1]!)
  const stored = await StoredDatabase.open(store, path)
  try {
    stored.db.transaction(() => {
      for (const change of changes.slice(form - 1)) change(stored.db)
      stored.db.script(ownTables)
      stored.db.run('UPDATE gpkgext_quorvi_form SET number = ?', [changes.length + 1])
    })
    return stored
  } catch (error) {
    await stored.close()
    throw error
  }
}

/** Undefined for a file that is only another program's. The first files of ours don't say their form. */
function formOf(db: Database): number | undefined {
  const has = (table: string) => db.value('SELECT 1 FROM sqlite_master WHERE name = ?', [table]) !== undefined
  if (has('gpkgext_quorvi_form')) return Number(db.value('SELECT number FROM gpkgext_quorvi_form'))
  return has('gpkgext_quorvi_file') ? 1 : undefined
}

/** Half a copy never stands under the name of a whole one. */
async function copy(store: DataStore, from: string, to: string): Promise<void> {
  const part = `${to}-part`
  const [source, target] = [await store.open(from), await store.open(part)]
  try {
    target.truncate(0)
    const block = new Uint8Array(Math.min(blockSize, source.getSize()))
    for (let at = 0; at < source.getSize(); at += blockSize) {
      const bytes = block.subarray(0, source.read(block, { at }))
      if (target.write(bytes, { at }) < bytes.length)
        throw new DataError('NoRoom', `There is no room to keep ${from} as it is`)
    }
    target.flush()
  } finally {
    source.close()
    target.close()
  }
  await store.remove(to)
  await store.move(part, to)
}
