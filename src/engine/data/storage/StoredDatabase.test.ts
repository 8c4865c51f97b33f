/*
 * Runs `StoredDatabase` on stores in memory where the files beside a database matter: a log left
 * by another program, and two connections to one path at once. The connections find their handles
 * in the shared `openFiles`, under names that differ with each opening.
 */
import { expect, test } from 'vitest'
import type { DataHandle } from './DataHandle'
import { MemoryHandle } from './MemoryHandle'
import { memoryStore } from './memoryStore'
import { StoredDatabase } from './StoredDatabase'
import { openFiles } from './sqlite'

/**
 * Takes the bytes as they stand, without closing the file, so a copy can show what a program
 * leaves when it stops midway.
 */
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
  // The key carries a counted prefix, such as `1:/their.gpkg`, so it is looked up by its ending.
  const name = [...openFiles.keys()].find((each) => each.endsWith('/their.gpkg'))
  openFiles.set(`${name}-wal`, log)
  // Exclusive locking comes first: it lets SQLite use a log without shared memory. The log's
  // handle must be registered by then too.
  db.script('PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; CREATE TABLE wells (name TEXT);')
  // The checkpoint moves the table into the file and empties the log, so the row inserted next
  // lies in the log alone.
  db.script("PRAGMA wal_checkpoint(TRUNCATE); INSERT INTO wells VALUES ('in the log');")

  const files = new Map([
    ['/ours.gpkg', copyOf(theirs.get('/their.gpkg')!)],
    ['/ours.gpkg-wal', copyOf(log)],
  ])
  const ours = await StoredDatabase.open(memoryStore(files), '/ours.gpkg')
  expect(ours.db.value('SELECT name FROM wells')).toBe('in the log')
  const counter = ours.changeCounter
  ours.db.run("INSERT INTO wells VALUES ('ours')")
  // Back on the journal, one committed change raises the counter by one.
  expect(ours.changeCounter).toBe(counter + 1)
  await ours.close()
  expect([...files.keys()]).toEqual(['/ours.gpkg'])
  const again = await StoredDatabase.open(memoryStore(files), '/ours.gpkg')
  expect(again.db.rows('SELECT name FROM wells')).toEqual([['in the log'], ['ours']])
})

test('a connection that was given up leaves the journal of the next one alone', async () => {
  const files = new Map<string, DataHandle>()
  const old = await StoredDatabase.open(memoryStore(files), '/wells.gpkg')
  old.db.run('CREATE TABLE wells (name TEXT)')
  // A store of its own with a copy: the two connections share the path but no bytes.
  const next = await StoredDatabase.open(
    memoryStore(new Map([['/wells.gpkg', copyOf(files.get('/wells.gpkg')!)]])),
    '/wells.gpkg',
  )
  // The old connection commits while the next one is in the middle of a transaction. If both used
  // one journal name, that commit would clear the journal the other still needs.
  next.db.transaction(() => {
    next.db.run("INSERT INTO wells VALUES ('kept')")
    old.db.run("INSERT INTO wells VALUES ('late')")
  })
  await next.close()
  // Closing the next connection releases only its own handles, so the old one can still write.
  old.db.run("INSERT INTO wells VALUES ('later')")
  expect(old.db.rows('SELECT name FROM wells')).toEqual([['late'], ['later']])
})
