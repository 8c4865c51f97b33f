/*
 * Takes a data file held in memory through `openInForm` with made-up changes and compares the
 * bytes under each path with those it began with.
 */
import { expect, test } from 'vitest'
import { DataFiles } from './DataFiles'
import type { FormChange } from './geopackage/formChanges'
import { openInForm } from './openInForm'
import type { DataHandle } from './storage/DataHandle'
import { memoryStore } from './storage/memoryStore'

const path = '/Site.pqb'

function bytesOf(file: DataHandle): Uint8Array {
  const bytes = new Uint8Array(file.getSize())
  file.read(bytes, { at: 0 })
  return bytes
}

test('a data file is kept as it was before it gets a new form, and an earlier version leaves it alone', async () => {
  const files = new Map<string, DataHandle>()
  const store = memoryStore(files)
  await new DataFiles(store).createDatasource(path, 'old')
  const before = bytesOf(files.get(path)!)
  const change: FormChange = (db) => db.run("UPDATE gpkgext_quorvi_file SET description = 'new'")
  const broken: FormChange = () => {
    throw new Error('broken')
  }
  // The first change has already run when the second throws, so equal bytes show that both were
  // undone together.
  await expect(openInForm(store, path, [change, broken])).rejects.toThrow('broken')
  expect(bytesOf(files.get(path)!)).toEqual(before)

  for (const _ of ['changed', 'only opened']) {
    const stored = await openInForm(store, path, [change])
    expect(stored.db.value('SELECT description FROM gpkgext_quorvi_file')).toBe('new')
    await stored.close()
  }
  expect(bytesOf(files.get(`${path}.form1`)!)).toEqual(before)
  // With the usual changes, the number that the file now says, 2, lies beyond what is known.
  await expect(openInForm(store, path)).rejects.toMatchObject({ name: 'WrongKind' })
})
