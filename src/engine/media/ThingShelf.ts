/*
 * Keeps a list of placed things in one JSON file for each account. The file is read at the first
 * need; after that the list is held as a promise, and every change builds on the promise before
 * it, writes the whole list and then stands for the new state.
 */
import type { FileService } from '@/platform/files/files'
import type { Thing, ThingKind } from '../ar/things/types'

const kinds: readonly ThingKind[] = ['image', 'video', 'web', 'text']

/** Where an account keeps what it has placed in the camera's picture. */
export class ThingShelf {
  readonly #path: string
  readonly #files: Pick<FileService, 'exists' | 'readText' | 'write'>
  #things: Promise<readonly Thing[]> | undefined

  constructor(account: string, files: Pick<FileService, 'exists' | 'readText' | 'write'>) {
    this.#path = `${account}/Data/PlacedThings.json`
    this.#files = files
  }

  all(): Promise<readonly Thing[]> {
    this.#things ??= this.#read()
    return this.#things
  }

  put(thing: Thing): Promise<void> {
    // A thing with a known id is replaced and moves to the end.
    return this.#change((things) => [...things.filter(({ id }) => id !== thing.id), thing])
  }

  remove(id: string): Promise<void> {
    return this.#change((things) => things.filter((thing) => thing.id !== id))
  }

  /** One change waits for the other. What can't be written isn't taken for kept. */
  async #change(next: (things: readonly Thing[]) => readonly Thing[]): Promise<void> {
    const before = this.all()
    const writing = before.then(async (things) => {
      const changed = next(things)
      await this.#files.write(this.#path, JSON.stringify(changed))
      return changed
    })
    // This is set before any waiting, so a change called meanwhile follows this one. After a
    // failed write the earlier list holds again, while the caller still gets the error from
    // `writing`.
    this.#things = writing.catch(() => before)
    await writing
  }

  async #read(): Promise<readonly Thing[]> {
    if (!(await this.#files.exists(this.#path))) return []
    const kept: unknown = JSON.parse(await this.#files.readText(this.#path))
    // Entries that fail the check are left out here, and so vanish from the file at the next
    // change.
    return Array.isArray(kept) ? kept.filter(isThing) : []
  }
}

function isThing(value: unknown): value is Thing {
  const { id, kind, content, lon, lat, height, heading } = (value ?? {}) as Record<string, unknown>
  return (
    [id, content].every((text) => typeof text === 'string') &&
    kinds.includes(kind as ThingKind) &&
    [lon, lat, height, heading].every(Number.isFinite)
  )
}
