import { createQueue } from '@/platform/queue'
import { DataError } from '../data/DataError'
import type { Column, DatasetInfo, DatasetRef } from '../data/types'
import type { DeviceSession } from '../session'
import { openedDataset } from '../session/openedDataset'
import { greatestOf } from './greatestOf'
import type { GraphForm } from './types'

/** So many cells of a grid, evenly spread, stand for all. */
const cellsRead = 1500

/**
 * What the classes of themes are made of. The values that were read last are kept: another number of classes follows a
 * finger.
 */
export class ThemeData {
  readonly #session: DeviceSession
  readonly #kept = new Map<string, Promise<Column>>()
  readonly #inTurn = createQueue()
  /** How often a map was given back or has gone. */
  #times = 0

  constructor(session: DeviceSession) {
    this.#session = session
    session.events.on('dataChanged', () => this.#kept.clear())
    for (const event of ['mapReplaced', 'mapGivenBack'] as const)
      session.events.on(event, () => {
        this.#kept.clear()
        this.#times++
      })
  }

  /**
   * Does what takes its time, each on what the one before has left, and takes the outcome only while the map wasn't
   * cancelled or closed since.
   */
  whileWanted<T, Answer>(work: () => Promise<T>, take: (done: T) => Answer): Promise<Answer> {
    const before = this.#times
    const refuseUnwanted = () => {
      if (before !== this.#times) throw new DataError('Stopped', 'The map was given back meanwhile')
    }
    return this.#inTurn(async () => {
      refuseUnwanted()
      const done = await work()
      refuseUnwanted()
      return take(done)
    })
  }

  dataset(alias: string, dataset: string): Promise<DatasetRef> {
    return openedDataset(this.#session, alias, dataset)
  }

  /** The field's own name, in whatever case it was asked for. */
  async field({ path, dataset }: DatasetRef, name: unknown): Promise<string> {
    const fields = await this.#session.data.fields({ path, dataset })
    const field = fields.find((each) => each.name.toLowerCase() === String(name).toLowerCase())
    if (!field) throw new DataError('NoSuchField', `"${dataset}" has no field ${name}`)
    return field.name
  }

  column(ref: DatasetRef, field: string): Promise<Column> {
    return this.#read([ref.path, ref.dataset, field], () => this.#session.data.column(ref, field))
  }

  async numbers(ref: DatasetRef, field: string): Promise<Float64Array> {
    const { numbers, texts } = await this.column(ref, field)
    if (texts) throw new DataError('WrongKind', `${field} holds texts, not numbers`)
    return numbers
  }

  /** The fields of a graph and what its greatest one shows. */
  async graphFields(ref: DatasetRef, names: readonly unknown[], form: GraphForm) {
    if (names.length === 0) throw new DataError('NoFields', 'A graph shows at least one field')
    const fields = await Promise.all(names.map((name) => this.field(ref, name)))
    const numbers = await Promise.all(fields.map((field) => this.numbers(ref, field)))
    return { fields, greatest: greatestOf(form, numbers) }
  }

  cells(ref: DatasetRef): Promise<Column> {
    return this.#read([ref.path, ref.dataset], async () => {
      const { data } = this.#session
      const info = await data.dataset(ref)
      if (!info.raster || !info.bounds) throw new DataError('WrongKind', `"${ref.dataset}" is no grid`)
      const { bands, ranges } = await data.raster(ref, {
        ...sampled(info),
        bounds: info.bounds,
        crs: info.crs,
      })
      const [ends, cells] = [ranges[0]!, bands[0]!]
      const numbers = new Float64Array(ends.length + cells.length)
      // The sample may pass over the very ends.
      numbers.set(ends)
      numbers.set(cells, ends.length)
      return { numbers }
    })
  }

  #read(names: string[], read: () => Promise<Column>): Promise<Column> {
    const name = JSON.stringify(names)
    const known = this.#kept.get(name) ?? read()
    this.#kept.clear()
    this.#kept.set(name, known)
    known.catch(() => this.#kept.delete(name))
    return known
  }
}

function sampled({ raster }: DatasetInfo): { width: number; height: number } {
  const { width, height } = raster!
  return { width: Math.min(width, cellsRead), height: Math.min(height, cellsRead) }
}
