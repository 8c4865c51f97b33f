import { Database } from './Database'
import type { DataHandle, DataStore } from './DataHandle'
import { openFiles } from './sqlite'

/**
 * Other programs may leave a file in a mode where changes wait in a log beside it. This brings them home and goes
 * back to the journal, which needs no memory shared between programs.
 */
const takeOverLog = `
PRAGMA locking_mode = EXCLUSIVE;
PRAGMA journal_mode = DELETE;
PRAGMA locking_mode = NORMAL;
SELECT count(*) FROM sqlite_master;
`

/** A database in a file of the device, together with the handles of the file and its journal. */
export class StoredDatabase {
  readonly db: Database
  readonly #file: DataHandle
  readonly #release: () => Promise<void>

  private constructor(db: Database, file: DataHandle, release: () => Promise<void>) {
    this.db = db
    this.#file = file
    this.#release = release
  }

  /** Makes the file when it is missing. What a crash left half written is taken back. */
  static async open(store: DataStore, path: string): Promise<StoredDatabase> {
    // A connection that was given up must never find the journal of a later one to the same file.
    const prefix = `${++lastOpened}:`
    const handles = new Map<string, DataHandle>()
    const release = async () => {
      for (const [name, handle] of handles) {
        // A journal that holds something is the only way back to a complete file: the next opening needs it.
        const isLeft = name !== path && isSpent(handle)
        handle.close()
        openFiles.delete(prefix + name)
        if (isLeft) await store.remove(name)
      }
    }
    try {
      const take = async (name: string) => {
        const handle = await store.open(name)
        handles.set(name, handle)
        openFiles.set(prefix + name, handle)
        return handle
      }
      const file = await take(path)
      await take(`${path}-journal`)
      const hasLog = byteAt(file, 18) === 2
      if (hasLog) await take(`${path}-wal`)
      const db = await Database.open(prefix + path)
      if (hasLog) db.script(takeOverLog)
      return new StoredDatabase(db, file, release)
    } catch (error) {
      await release()
      throw error
    }
  }

  get isEmpty(): boolean {
    return this.#file.getSize() === 0
  }

  /** Grows with every change of the file, whoever makes it. */
  get changeCounter(): number {
    const bytes = new Uint8Array(4)
    this.#file.read(bytes, { at: 24 })
    return new DataView(bytes.buffer).getUint32(0)
  }

  /** Waits until the device has all that was written, also by other connections. */
  flush(): void {
    this.#file.flush()
  }

  /** Afterwards the file is complete by itself: no journal is left. */
  async close(): Promise<void> {
    this.db.close()
    await this.#release()
  }
}

let lastOpened = 0

/** SQLite writes the first byte last: without it nothing in the journal was ever needed. */
function isSpent(journal: DataHandle): boolean {
  try {
    return !byteAt(journal, 0)
  } catch {
    return false
  }
}

function byteAt(file: DataHandle, at: number): number | undefined {
  const byte = new Uint8Array(1)
  return file.read(byte, { at }) === 1 ? byte[0] : undefined
}
