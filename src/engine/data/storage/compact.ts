import { unfinishedFolder } from '@/platform/files/unfinishedFolder'
import { DataError } from '../DataError'
import type { DataStore } from './DataHandle'
import { StoredDatabase } from './StoredDatabase'

/** Copies a closed file to another place, without the room of deleted data. Who can be ended ends with the signal. */
export type CopyAside = (path: string, side: string, signal?: AbortSignal) => Promise<void>

/**
 * Writes a file anew without the room of deleted data; from then on it shrinks by itself. That happens aside, and the new file
 * takes the place of the old one in a single step: whatever ends it before, and a device too full for it, leave the old one.
 */
export async function compact(
  store: DataStore,
  path: string,
  copy: CopyAside,
  signal?: AbortSignal,
): Promise<void> {
  const side = `${unfinishedFolder}/${crypto.randomUUID()}.pqb`
  try {
    await copy(path, side, signal)
    signal?.throwIfAborted()
    await store.move(side, path)
  } finally {
    for (const name of [side, `${side}-journal`]) await store.remove(name)
  }
}

export const copyWithoutRoom =
  (store: DataStore): CopyAside =>
  async (path, side) => {
    const source = await StoredDatabase.open(store, path)
    try {
      const copy = await StoredDatabase.open(store, side)
      try {
        source.db.run('PRAGMA auto_vacuum = INCREMENTAL')
        source.db.run('VACUUM INTO ?', [copy.db.name])
        if (copy.db.value('PRAGMA quick_check(1)') !== 'ok')
          throw new DataError('Damaged', `The copy of ${path} isn't whole`)
        copy.flush()
      } finally {
        await copy.close()
      }
    } finally {
      await source.close()
    }
  }
