import { DataFile } from '../DataFile'
import type { DataHandle } from '../storage/DataHandle'
import { memoryStore } from '../storage/memoryStore'
import { CachedFile } from './CachedFile'
import { deviceBytes } from './deviceBytes'

/** Nobody needs this file after a break-down. */
const careless = 'PRAGMA journal_mode = OFF; PRAGMA synchronous = OFF'

/** Open datasources are told apart by their paths. */
let lastNumber = 0

/**
 * Works on a datasource of a single file that nobody else has open. It is written in large pieces; what belongs beside
 * it stays in memory.
 */
export async function withDatasource<T>(
  handle: DataHandle,
  work: (file: DataFile) => T | Promise<T>,
  isNew = false,
): Promise<T> {
  const content = new CachedFile(deviceBytes(handle))
  const shared: DataHandle = {
    getSize: () => content.size,
    read: (into, { at }) => content.read(into, at),
    write: (bytes, { at }) => {
      content.write(bytes, at)
      return bytes.length
    },
    truncate: (size) => content.truncate(size),
    flush: () => {},
    // Opened more than once; closed at the end.
    close: () => {},
  }
  const path = `/datasource-${++lastNumber}`
  const store = memoryStore(new Map([[path, shared]]))
  try {
    if (isNew) await DataFile.create(store, path, '')
    const file = await DataFile.open(store, path, false)
    try {
      file.db.script(careless)
      return await work(file)
    } finally {
      await file.close()
    }
  } finally {
    content.close()
  }
}
