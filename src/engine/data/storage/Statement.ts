import type { Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import type { Value } from '../types'

/** SQLite's functions as the module itself has them: without checks, and several times quicker. */
type Native = Record<string, (...args: (number | bigint)[]) => number> & {
  sqlite3_column_int64(statement: number, column: number): bigint
}

/** Memory within SQLite for the texts and bytes of running statements; larger ones are copied by SQLite. */
const roomSize = 1 << 20
const copied = -1

const encoder = new TextEncoder()
const decoder = new TextDecoder()

/** What all statements of one module share. */
export class StatementRoom {
  readonly native: Native
  readonly #wasm: Sqlite3Static['wasm']
  readonly #start: number
  /** Statements run one inside the other, so what the inner one takes lies behind and is given back first. */
  used = 0

  constructor({ wasm }: Sqlite3Static) {
    this.#wasm = wasm
    this.native = wasm.exports as unknown as Native
    this.#start = Number(wasm.alloc(roomSize))
  }

  get memory(): Uint8Array {
    return this.#wasm.heap8u()
  }

  /** Hands bytes to `bind`: the place, their length and whether SQLite must copy them. */
  lend(
    value: string | Uint8Array,
    bind: (place: number, length: number, lifetime: number) => number,
  ): number {
    const most = typeof value === 'string' ? value.length * 3 : value.length
    const fits = this.used + most < roomSize
    const place = fits ? this.#start + this.used : Number(this.#wasm.alloc(most))
    const target = this.memory.subarray(place, place + most)
    let length = most
    if (typeof value === 'string') length = encoder.encodeInto(value, target).written
    else target.set(value)
    const code = bind(place, length, fits ? 0 : copied)
    if (fits) this.used += length
    else this.#wasm.dealloc(place)
    return code
  }
}

/** A prepared statement. It is bound, stepped through and reset; cells are read from the row it stands on. */
export class Statement {
  readonly #room: StatementRoom
  readonly #pointer: number
  readonly columns: number
  #usedBefore = 0

  constructor(room: StatementRoom, pointer: number) {
    this.#room = room
    this.#pointer = pointer
    this.columns = room.native.sqlite3_column_count!(pointer)
  }

  /** Answers SQLite's code, as all the others do: 0 for success. */
  bind(values: readonly Value[]): number {
    this.#usedBefore = this.#room.used
    for (let i = 0; i < values.length; i++) {
      const code = this.#bindOne(i + 1, values[i]!)
      if (code !== 0) return code
    }
    return 0
  }

  /** Binds the only value of a statement, a key. */
  bindKey(key: number): number {
    this.#usedBefore = this.#room.used
    return this.#room.native.sqlite3_bind_double!(this.#pointer, 1, key)
  }

  /** 100 while there are rows, 101 at the end, anything else is a failure. */
  step(): number {
    return this.#room.native.sqlite3_step!(this.#pointer)
  }

  reset(): void {
    this.#room.native.sqlite3_reset!(this.#pointer)
    this.#room.used = this.#usedBefore
  }

  finalize(): void {
    this.#room.native.sqlite3_finalize!(this.#pointer)
  }

  cell(column: number): Value {
    const { native } = this.#room
    switch (native.sqlite3_column_type!(this.#pointer, column)) {
      case 1: {
        const number = this.number(column)
        return Number.isSafeInteger(number) ? number : native.sqlite3_column_int64(this.#pointer, column)
      }
      case 2:
        return this.number(column)
      case 3:
        return decoder.decode(this.#part(native.sqlite3_column_text!(this.#pointer, column), column))
      case 4:
        return this.bytes(column).slice()
      default:
        return null
    }
  }

  number(column: number): number {
    return this.#room.native.sqlite3_column_double!(this.#pointer, column)
  }

  /** Lies in SQLite's own memory: gone after the next step. */
  bytes(column: number): Uint8Array {
    return this.#part(this.#room.native.sqlite3_column_blob!(this.#pointer, column), column)
  }

  #part(start: number, column: number): Uint8Array {
    const length = this.#room.native.sqlite3_column_bytes!(this.#pointer, column)
    return this.#room.memory.subarray(start, start + length)
  }

  row(): Value[] {
    const row: Value[] = []
    for (let column = 0; column < this.columns; column++) row.push(this.cell(column))
    return row
  }

  #bindOne(place: number, value: Value): number {
    const { native } = this.#room
    const pointer = this.#pointer
    if (value === null || value === undefined) return native.sqlite3_bind_null!(pointer, place)
    if (typeof value === 'number') {
      if ((value | 0) === value) return native.sqlite3_bind_int!(pointer, place, value)
      if (Number.isSafeInteger(value)) return native.sqlite3_bind_int64!(pointer, place, BigInt(value))
      return native.sqlite3_bind_double!(pointer, place, value)
    }
    if (typeof value === 'bigint') return native.sqlite3_bind_int64!(pointer, place, value)
    if (typeof value === 'boolean') return native.sqlite3_bind_int!(pointer, place, value ? 1 : 0)
    const bind = typeof value === 'string' ? native.sqlite3_bind_text! : native.sqlite3_bind_blob!
    return this.#room.lend(value, (start, length, lifetime) => bind(pointer, place, start, length, lifetime))
  }
}
