import type { DataHandle } from '../storage/DataHandle'
import { withDatasource } from './withDatasource'
import { openToRead } from './workFiles'

/**
 * Looks once at all that the views of another program show. Some never end, and must not come to the worker that owns the
 * device's files. The file stays as it is; what else is wrong with it shows when it is taken in.
 */
export async function lookThrough(path: string): Promise<void> {
  try {
    await withDatasource(unchanged(await openToRead(path)), (file) => {
      for (const table of file.tables) if (table.isView) file.info(table)
    })
  } catch (error) {
    console.warn(`${path} can't be looked through: ${(error as Error).message}`)
  }
}

export const unchanged = (handle: DataHandle): DataHandle => ({
  getSize: () => handle.getSize(),
  read: (into, place) => handle.read(into, place),
  write: (bytes) => bytes.length,
  truncate: () => {},
  flush: () => {},
  close: () => handle.close(),
})
