import type { Database as Connection, Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import { DataError, type DataErrorName } from '../DataError'
import type { Value } from '../types'
import { Statement, StatementRoom } from './Statement'
import { fileLayer, sqlite } from './sqlite'

/** Statements kept ready; the one unused for longest goes first. */
const statementsKept = 64

const hasRow = 100
const isDone = 101

let room: StatementRoom | undefined

/** One connection to a data file. Statements are prepared once; failures come out as `DataError`. */
export class Database {
  readonly #connection: Connection
  readonly #statements = new Map<string, Statement>()
  readonly #sqlite: Sqlite3Static
  readonly #room: StatementRoom
  #inTransaction = false

  private constructor(sqlite: Sqlite3Static, connection: Connection) {
    this.#sqlite = sqlite
    this.#connection = connection
    room ??= new StatementRoom(sqlite)
    this.#room = room
  }

  /** The handles of the file and its journal must be in `openFiles` already. */
  static async open(name: string): Promise<Database> {
    const ready = await sqlite()
    return new Database(ready, new ready.oo1.DB(name, 'c', fileLayer))
  }

  /** By this name another connection can attach the same file. */
  get name(): string {
    return this.#connection.filename
  }

  /** Teaches SQLite a function of one value. */
  define(name: string, work: (value: Value) => Value): void {
    this.#connection.createFunction(name, (_, value) => work(value as Value) as never, {
      deterministic: true,
    })
  }

  /** Runs a statement that answers nothing. */
  run(sql: string, values: Value[] = []): void {
    this.each(sql, values, () => {})
  }

  /** Runs several fixed statements, one after another. */
  script(sql: string): void {
    try {
      this.#connection.exec(sql)
    } catch (cause) {
      throw this.#failure((cause as { resultCode?: number }).resultCode ?? 1)
    }
  }

  /** Calls `take` for each row; the statement stands on that row and must not be kept. */
  each(sql: string, values: Value[], take: (row: Statement) => void): void {
    const statement = this.#prepare(sql)
    try {
      this.#check(statement.bind(values))
      this.#stepThrough(statement, take)
    } finally {
      statement.reset()
    }
  }

  /** Runs a statement whose only value is a key, once for each of these. */
  eachKey(sql: string, keys: ArrayLike<number>, take: (row: Statement, key: number) => void): void {
    const statement = this.#prepare(sql)
    this.transaction(() => {
      for (let i = 0; i < keys.length; i++)
        try {
          this.#check(statement.bindKey(keys[i]!))
          this.#stepThrough(statement, (row) => take(row, keys[i]!))
        } finally {
          statement.reset()
        }
    })
  }

  rows(sql: string, values: Value[] = []): Value[][] {
    const rows: Value[][] = []
    this.each(sql, values, (row) => rows.push(row.row()))
    return rows
  }

  /** The first cell of the first row, or undefined. */
  value(sql: string, values: Value[] = []): Value | undefined {
    return this.rows(sql, values)[0]?.[0]
  }

  /** Rows that the last statement changed. */
  get changes(): number {
    return this.#room.native.sqlite3_changes!(this.#pointer)
  }

  /** Key of the row that was inserted last. */
  get lastId(): number {
    return Number(this.#room.native.sqlite3_last_insert_rowid!(this.#pointer))
  }

  /**
   * All of it is written, or nothing. Reading many rows belongs in one too: each that begins anew asks the device
   * whether the file has changed, which costs more than the row.
   */
  transaction<T>(work: () => T): T {
    if (this.#inTransaction) return work()
    this.run('BEGIN')
    this.#inTransaction = true
    try {
      const answer = work()
      this.run('COMMIT')
      return answer
    } catch (error) {
      // A full device may have ended the transaction already.
      if (!this.#room.native.sqlite3_get_autocommit!(this.#pointer)) this.run('ROLLBACK')
      throw error
    } finally {
      this.#inTransaction = false
    }
  }

  close(): void {
    for (const statement of this.#statements.values()) statement.finalize()
    this.#statements.clear()
    this.#connection.close()
  }

  get #pointer(): number {
    return Number(this.#connection.pointer)
  }

  #stepThrough(statement: Statement, take: (row: Statement) => void): void {
    let code = statement.step()
    for (; code === hasRow; code = statement.step()) take(statement)
    if (code !== isDone) throw this.#failure(code)
  }

  #check(code: number): void {
    if (code !== 0) throw this.#failure(code)
  }

  #failure(code: number): Error {
    const [name, text] = meanings.get(code & 255) ?? []
    const own = this.#sqlite.capi.sqlite3_errmsg(this.#connection)
    return name ? new DataError(name, text!, { cause: own }) : new Error(`SQLite ${code}: ${own}`)
  }

  #prepare(sql: string): Statement {
    if (!this.#connection.isOpen()) throw new DataError('Stopped', 'The file was closed')
    const known = this.#statements.get(sql)
    const statement = known ?? new Statement(this.#room, this.#compile(sql))
    this.#statements.delete(sql)
    this.#statements.set(sql, statement)
    if (this.#statements.size > statementsKept) {
      const [oldest, unused] = this.#statements.entries().next().value!
      unused.finalize()
      this.#statements.delete(oldest)
    }
    return statement
  }

  #compile(sql: string): number {
    const { capi, wasm } = this.#sqlite
    const scope = wasm.scopedAllocPush()
    try {
      const answer = wasm.scopedAlloc(8)
      this.#check(capi.sqlite3_prepare_v2(this.#connection, sql, -1, answer, 0))
      return Number(wasm.peekPtr(answer))
    } finally {
      wasm.scopedAllocPop(scope)
    }
  }
}

/** What SQLite's result codes mean to callers. */
const meanings = new Map<number, [DataErrorName, string]>([
  [8, ['ReadOnly', 'This file may only be read']],
  [11, ['Damaged', 'This file is damaged']],
  [13, ['NoRoom', 'The device is full']],
  [26, ['Damaged', 'This is not a data file']],
])
