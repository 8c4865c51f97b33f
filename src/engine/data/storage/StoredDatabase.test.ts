import { expect, test } from 'vitest'
import type { DataHandle } from './DataHandle'
import { MemoryHandle } from './MemoryHandle'
import { memoryStore } from './memoryStore'
import { StoredDatabase } from './StoredDatabase'
import { openFiles } from './sqlite'

function copyOf(file: DataHandle): DataHandle {
  const bytes = new Uint8Array(file.getSize())
  file.read(bytes, { at: 0 })
  const copy = new MemoryHandle()
  copy.write(bytes, { at: 0 })
  return copy
}

test('changes that another program left in its log beside the file are brought home', async () => {
  const theirs = new Map<string, DataHandle>()
  const { db } = await StoredDatabase.open(memoryStore(theirs), '/their.gpkg')
  const log = new MemoryHandle()
  openFiles.set('/their.gpkg-wal', log)
  db.script('PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; CREATE TABLE wells (name TEXT);')
  db.script("PRAGMA wal_checkpoint(TRUNCATE); INSERT INTO wells VALUES ('in the log');")

  const files = new Map([
    ['/ours.gpkg', copyOf(theirs.get('/their.gpkg')!)],
    ['/ours.gpkg-wal', copyOf(log)],
  ])
  const ours = await StoredDatabase.open(memoryStore(files), '/ours.gpkg')
  expect(ours.db.value('SELECT name FROM wells')).toBe('in the log')
  const counter = ours.changeCounter
  ours.db.run("INSERT INTO wells VALUES ('ours')")
  expect(ours.changeCounter).toBe(counter + 1)
  await ours.close()
  expect([...files.keys()]).toEqual(['/ours.gpkg'])
  const again = await StoredDatabase.open(memoryStore(files), '/ours.gpkg')
  expect(again.db.rows('SELECT name FROM wells')).toEqual([['in the log'], ['ours']])
})
