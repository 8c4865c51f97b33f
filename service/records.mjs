import { open, readFile, rename } from 'node:fs/promises'

/** Bytes of changes that a file may hold before it is written anew, besides as many as all records take. */
const mostChanges = 10 * 2 ** 20

/**
 * What the file of one kind of records says now. A crash can only have cut its last line short, and that change was never
 * told as done.
 * @template {{ id: string }} Entry
 * @param {string} path
 */
export async function readRecords(path) {
  /** @type {Map<string, Entry>} */
  const records = new Map()
  const content = await readFile(path).catch((/** @type {NodeJS.ErrnoException} */ error) => {
    if (error.code !== 'ENOENT') throw error
    return Buffer.alloc(0)
  })
  let [start, lines] = [0, 0]
  // All of it can be longer than any text may be.
  for (let end = content.indexOf('\n'); end >= 0; end = content.indexOf('\n', start)) {
    const { id, gone, record } = readLine(content.toString('utf8', start, end), `${path}, line ${++lines}`)
    if (gone) records.delete(id)
    else records.set(id, record)
    start = end + 1
  }
  return { records, sound: start, isTidy: lines === records.size }
}

function readLine(/** @type {string} */ line, /** @type {string} */ place) {
  try {
    const change = JSON.parse(line)
    if (typeof change.id === 'string' && (change.gone || change.record)) return change
  } catch {}
  throw new Error(`${place} is damaged. Mend it, or take the file out of a backup, and start again.`)
}

/**
 * Records of one kind, all of them in memory. Each change is a line at the end of one file and is safe once the promise is
 * fulfilled. When it is rejected, as on a full disk, the record is again as it was.
 * @template {{ id: string }} Entry
 * @param {string} path
 */
export async function openRecords(path) {
  /** @type {{ records: Map<string, Entry>, sound: number, isTidy: boolean }} */
  const { records, sound, isTidy } = await readRecords(path)
  const lineOf = (/** @type {string} */ id) =>
    Buffer.from(`${JSON.stringify(records.has(id) ? { id, record: records.get(id) } : { id, gone: true })}\n`)
  const linesOf = (/** @type {Map<string, unknown>} */ named) => Buffer.concat([...named.keys()].map(lineOf))

  let file = await open(path, 'a', 0o600)
  /** As far as the file is sound. */
  let size = sound
  let tidySize = size
  // A line that was cut short goes.
  await file.truncate(size)
  if (!isTidy) await writeAnew()

  /**
   * What was changed often is written once. False where a full disk has no room for that: until it has, short changes such as
   * a removal may still find some in the file that is there.
   */
  async function writeAnew() {
    const lines = linesOf(records)
    const fresh = await open(`${path}.new`, 'a', 0o600).catch(() => undefined)
    if (!fresh) return false
    try {
      await fresh.truncate()
      await fresh.appendFile(lines)
      await fresh.datasync()
      await rename(`${path}.new`, path)
    } catch {
      await fresh.truncate().finally(() => fresh.close())
      return false
    }
    const former = file
    file = fresh
    size = tidySize = lines.length
    await former.close()
    return true
  }

  /**
   * Changes that go into the file together: the records as they were before them.
   * @typedef {{ before: Map<string, Entry | undefined>, failure?: unknown, end: Promise<void> }} Batch
   */
  /** It waits for the one being written. @type {Batch | undefined} */
  let next
  let last = Promise.resolve()

  async function write(/** @type {Batch} */ batch) {
    // What follows on a change that failed has failed with it.
    if (batch.failure) throw batch.failure
    next = undefined
    // As they are now: what comes meanwhile may fail yet.
    const lines = linesOf(batch.before)
    try {
      if (size > 2 * tidySize + mostChanges && (await writeAnew())) return
      await file.appendFile(lines)
      await file.datasync()
      size += lines.length
    } catch (error) {
      // Half a line would spoil the one after it.
      await file.truncate(size).finally(() => takeBack(batch, error))
      throw error
    }
  }
  function takeBack(/** @type {Batch} */ batch, /** @type {unknown} */ failure) {
    if (next) next.failure = failure
    for (const [id, record] of [...(next?.before ?? []), ...batch.before])
      if (record) records.set(id, record)
      else records.delete(id)
    next = undefined
  }
  function change(/** @type {string} */ id, /** @type {Entry | undefined} */ record) {
    if (!next) {
      /** @type {Batch} */
      const batch = { before: new Map(), end: last.then(() => write(batch)) }
      next = batch
      last = batch.end.catch(() => {})
    }
    if (!next.before.has(id)) next.before.set(id, records.get(id))
    if (record) records.set(id, record)
    else records.delete(id)
    return next.end
  }

  return {
    get: (/** @type {string} */ id) => records.get(id),
    all: () => [...records.values()],
    /** Seen by everybody at once. */
    put: (/** @type {Entry} */ record) => change(record.id, record),
    remove: (/** @type {string} */ id) => change(id, undefined),
    async close() {
      await last
      await file.close()
    },
  }
}
