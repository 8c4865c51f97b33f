import { Database } from './Database'
import type { DataHandle, DataStore } from './DataHandle'
import { openFiles } from './sqlite'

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
    const names = [path, `${path}-journal`]
    const handles: DataHandle[] = []
    const release = async () => {
      for (const handle of handles) handle.close()
      for (const name of names) openFiles.delete(name)
      await store.remove(names[1]!)
    }
    try {
      for (const name of names) {
        const handle = await store.open(name)
        handles.push(handle)
        openFiles.set(name, handle)
      }
      return new StoredDatabase(await Database.open(path), handles[0]!, release)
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

  /** Afterwards the file is complete by itself: no journal is left. */
  async close(): Promise<void> {
    this.db.close()
    await this.#release()
  }
}
