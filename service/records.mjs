import { open, readFile, rename, writeFile } from 'node:fs/promises'

/**
 * Records of one kind, all of them in memory. Each change is a line at the end of one file and is safe once the promise is
 * fulfilled; a crash can only cut the last line short, and that change was never told as done.
 * @template {{ id: string }} Entry
 * @param {string} path
 */
export async function openRecords(path) {
  /** @type {Map<string, Entry>} */
  const records = new Map()
  const text = await readFile(path, 'utf8').catch(() => '')
  const lines = text.split('\n').slice(0, -1)
  for (const line of lines) {
    const { id, gone, record } = JSON.parse(line)
    if (gone) records.delete(id)
    else records.set(id, record)
  }
  const lineOf = (/** @type {string} */ id) =>
    `${JSON.stringify(records.has(id) ? { id, record: records.get(id) } : { id, gone: true })}\n`

  // What was changed often is written once, and a line that was cut short goes.
  if (lines.length > records.size || !text.endsWith('\n')) {
    await writeFile(`${path}.new`, [...records.keys()].map(lineOf).join(''), { mode: 0o600, flush: true })
    await rename(`${path}.new`, path)
  }
  const file = await open(path, 'a', 0o600)

  /** Changes that wait for the one being written go into the file together. */
  let waiting = ''
  /** @type {Promise<void> | undefined} */
  let next
  let last = Promise.resolve()
  function keep(/** @type {string} */ id) {
    waiting += lineOf(id)
    next ??= last.then(async () => {
      const words = waiting
      waiting = ''
      next = undefined
      await file.appendFile(words)
      await file.datasync()
    })
    last = next.catch(() => {})
    return next
  }

  return {
    get: (/** @type {string} */ id) => records.get(id),
    all: () => [...records.values()],
    /** Seen by everybody at once. */
    put(/** @type {Entry} */ record) {
      records.set(record.id, record)
      return keep(record.id)
    },
    remove(/** @type {string} */ id) {
      records.delete(id)
      return keep(id)
    },
    async close() {
      await last
      await file.close()
    },
  }
}
