import { open, readFile, rename, writeFile } from 'node:fs/promises'

/**
 * What the file of one kind of records says now. A crash can only have cut its last line short, and that change was never
 * told as done.
 * @template {{ id: string }} Entry
 * @param {string} path
 */
export async function readRecords(path) {
  /** @type {Map<string, Entry>} */
  const records = new Map()
  const text = await readFile(path, 'utf8').catch((/** @type {NodeJS.ErrnoException} */ error) => {
    if (error.code !== 'ENOENT') throw error
    return ''
  })
  const lines = text.split('\n')
  const isCutShort = lines.pop() !== ''
  for (const [index, line] of lines.entries()) {
    const { id, gone, record } = readLine(line, `${path}, line ${index + 1}`)
    if (gone) records.delete(id)
    else records.set(id, record)
  }
  return { records, isTidy: !isCutShort && lines.length === records.size }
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
  /** @type {{ records: Map<string, Entry>, isTidy: boolean }} */
  const { records, isTidy } = await readRecords(path)
  const lineOf = (/** @type {string} */ id) =>
    `${JSON.stringify(records.has(id) ? { id, record: records.get(id) } : { id, gone: true })}\n`

  // What was changed often is written once, and a line that was cut short goes.
  if (!isTidy) {
    await writeFile(`${path}.new`, [...records.keys()].map(lineOf).join(''), { mode: 0o600, flush: true })
    await rename(`${path}.new`, path)
  }
  const file = await open(path, 'a', 0o600)
  /** As far as the file is sound. */
  let { size } = await file.stat()

  /**
   * Changes that go into the file together, with the records as they were before them.
   * @typedef {{ lines: string, before: Map<string, Entry | undefined>, failure?: unknown, end: Promise<void> }} Batch
   */
  /** It waits for the one being written. @type {Batch | undefined} */
  let next
  let last = Promise.resolve()

  async function write(/** @type {Batch} */ batch) {
    // What follows on a change that failed has failed with it.
    if (batch.failure) throw batch.failure
    next = undefined
    try {
      await file.appendFile(batch.lines)
      await file.datasync()
      size += Buffer.byteLength(batch.lines)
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
      const batch = { lines: '', before: new Map(), end: last.then(() => write(batch)) }
      next = batch
      last = batch.end.catch(() => {})
    }
    if (!next.before.has(id)) next.before.set(id, records.get(id))
    if (record) records.set(id, record)
    else records.delete(id)
    next.lines += lineOf(id)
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
