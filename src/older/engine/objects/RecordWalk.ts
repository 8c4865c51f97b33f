import type { DataService, DatasetRef, Feature, RecordPage, RecordQuery, Value } from '@/engine/data/types'
import type { Remote } from '@/platform/worker/channel'

/** Records that are read in one go: whoever walks through many of them seldom waits. */
const size = 200

type Terms = Pick<RecordQuery, 'ids' | 'filter' | 'within'>

/** Walks through the records of a dataset one by one, however many there are. Chosen ones come in the order of the choice. */
export class RecordWalk {
  readonly ref: DatasetRef
  readonly #data: Remote<DataService>
  readonly #query: Terms
  #at = 0
  #page: RecordPage | undefined
  /** Of the chosen ones those that there are. */
  #chosen: number[] | undefined

  constructor(data: Remote<DataService>, ref: DatasetRef, query: Terms = {}) {
    this.ref = ref
    this.#data = data
    this.#query = query
  }

  async count(): Promise<number> {
    return (this.#page ?? (await this.#read())).total
  }

  async isBeyond(): Promise<boolean> {
    return this.#at >= (await this.count())
  }

  async move(to: 'first' | 'next' | 'previous' | 'last'): Promise<void> {
    if (to === 'first') this.#at = 0
    else if (to === 'next') this.#at++
    else if (to === 'previous') this.#at = Math.max(0, this.#at - 1)
    else this.#at = Math.max(0, (await this.count()) - 1)
  }

  /** The present record by its fields, its id first; null beyond the last one. */
  async fields(): Promise<{ name: string; value: Value }[] | null> {
    const { fields, rows, start } = await this.#read()
    const row = rows[this.#at - start]
    return row ? fields.map(({ name }, column) => ({ name, value: row[column]! })) : null
  }

  async feature(): Promise<Feature | null> {
    const fields = await this.fields()
    if (!fields) return null
    const [feature] = await this.#data.features(this.ref, [Number(fields[0]!.value)])
    return feature ?? null
  }

  /** What was read is read again, because it was changed. */
  forget(): void {
    this.#page = undefined
    this.#chosen = undefined
  }

  async ids(): Promise<number[]> {
    const ids: number[] = []
    for (let page = 0; ; page++) {
      const { rows, total } = await this.#data.records(this.ref, { ...this.#query, page, size: 10_000 })
      for (const [id] of rows) ids.push(Number(id))
      if (rows.length === 0 || ids.length >= total) return ids
    }
  }

  async #read(): Promise<RecordPage> {
    const page = Math.floor(this.#at / size)
    if (this.#page?.page !== page)
      this.#page = this.#query.ids
        ? await this.#readChosen(this.#query.ids, page)
        : await this.#data.records(this.ref, { ...this.#query, page, size })
    return this.#page
  }

  async #readChosen(ids: readonly number[], page: number): Promise<RecordPage> {
    if (!this.#chosen) {
      const there = new Set(await this.ids())
      this.#chosen = ids.filter((id) => there.has(id))
    }
    const start = page * size
    const wanted = this.#chosen.slice(start, start + size)
    const found = await this.#data.records(this.ref, { page: 0, size, ids: wanted })
    const rows = new Map(found.rows.map((row) => [Number(row[0]), row]))
    return { ...found, rows: wanted.map((id) => rows.get(id)!), total: this.#chosen.length, page, start }
  }
}
