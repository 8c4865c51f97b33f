import { DataError } from '@/engine/data/DataError'

/** Another one at every start of the page: an id that somebody kept never stands for another object later on. */
const run = crypto.randomUUID().slice(0, 13)
let count = 0

/** The objects of one family that callers hold by their ids. */
export class Handles<T> {
  readonly #family: string
  readonly #objects = new Map<string, { object: T; key?: unknown }>()
  readonly #ids = new Map<unknown, string>()

  constructor(family: string) {
    this.#family = family
  }

  /** The same key has the same id as long as nobody lets go of it. */
  hold(object: T, key?: unknown): string {
    const id = (key !== undefined && this.#ids.get(key)) || `${this.#family}-${run}-${++count}`
    this.#objects.set(id, { object, key })
    if (key !== undefined) this.#ids.set(key, id)
    return id
  }

  /** Refuses an id that stands for nothing, or no longer. */
  of(id: string | undefined): T {
    const held = this.#objects.get(id ?? '')
    if (held) return held.object
    throw new DataError('NotFound', id ? `${id} stands for nothing any more` : `No ${this.#family} was given`)
  }

  has(id: string): boolean {
    return this.#objects.has(id)
  }

  /** An object that is known by another key now keeps its id. */
  rekey(id: string, object: T, key: string): void {
    const held = this.#objects.get(id)
    if (held?.key !== undefined) this.#ids.delete(held.key)
    this.#objects.set(id, { object, key })
    this.#ids.set(key, id)
  }

  letGo(isGone: (object: T, id: string) => boolean = () => true): void {
    for (const [id, { object, key }] of [...this.#objects]) {
      if (!isGone(object, id)) continue
      this.#objects.delete(id)
      if (key !== undefined) this.#ids.delete(key)
    }
  }
}
