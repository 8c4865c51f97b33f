import type { Database as Connection, PreparedStatement, Sqlite3Static } from '@sqlite.org/sqlite-wasm'
import { DataError } from '../DataError'
import type { Value } from '../types'
import { fileLayer, sqlite } from './sqlite'

/** Statements kept ready; the one unused for longest goes first. */
const statementsKept = 64

/** One connection to a data file. Statements are prepared once; failures come out as `DataError`. */
export class Database {
  readonly #connection: Connection
  readonly #statements = new Map<string, PreparedStatement>()
  readonly #sqlite: Sqlite3Static
  #inTransaction = false

  private constructor(sqlite: Sqlite3Static, connection: Connection) {
    this.#sqlite = sqlite
    this.#connection = connection
  }

  /** The handles of the file and its journal must be in `openFiles` already. */
  static async open(path: string): Promise<Database> {
    const ready = await sqlite()
    return new Database(
      ready,
      translated(() => new ready.oo1.DB(path, 'c', fileLayer)),
    )
  }

  /** Runs statements that answer nothing; values belong to a single statement. */
  run(sql: string, values: Value[] = []): void {
    this.each(sql, values, () => {})
  }

  /** Runs several fixed statements, one after another. */
  script(sql: string): void {
    translated(() => this.#connection.exec(sql))
  }

  /** Calls `take` for each row; the statement stands on that row and must not be kept. */
  each(sql: string, values: Value[], take: (row: PreparedStatement) => void): void {
    translated(() => {
      const statement = this.#prepare(sql)
      try {
        if (values.length > 0) statement.bind(values as never)
        while (statement.step()) take(statement)
      } finally {
        statement.reset()
      }
    })
  }

  /**
   * Like `each` for statements that answer a key and a blob. The bytes lie in SQLite's own memory: they are gone
   * after `take`, and so is nothing copied.
   */
  eachBlob(sql: string, values: Value[], take: (key: number, bytes: Uint8Array) => void): void {
    const { capi, wasm } = this.#sqlite
    this.each(sql, values, (row) => {
      const start = Number(capi.sqlite3_column_blob(row.pointer!, 1))
      const length = capi.sqlite3_column_bytes(row.pointer!, 1)
      if (length > 0)
        take(capi.sqlite3_column_double(row.pointer!, 0), wasm.heap8u().subarray(start, start + length))
    })
  }

  rows(sql: string, values: Value[] = []): Value[][] {
    const rows: Value[][] = []
    this.each(sql, values, (row) => rows.push(row.get([]) as Value[]))
    return rows
  }

  /** The first cell of the first row, or undefined. */
  value(sql: string, values: Value[] = []): Value | undefined {
    return this.rows(sql, values)[0]?.[0]
  }

  /** Rows that the last statement changed. */
  get changes(): number {
    return this.#connection.changes()
  }

  /** Key of the row that was inserted last. */
  get lastId(): number {
    return Number(this.#sqlite.capi.sqlite3_last_insert_rowid(this.#connection))
  }

  /** All of it is written, or nothing. */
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
      if (!this.#sqlite.capi.sqlite3_get_autocommit(this.#connection)) this.run('ROLLBACK')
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

  #prepare(sql: string): PreparedStatement {
    const known = this.#statements.get(sql)
    const statement = known ?? this.#connection.prepare(sql)
    this.#statements.delete(sql)
    this.#statements.set(sql, statement)
    if (this.#statements.size > statementsKept) {
      const [oldest, unused] = this.#statements.entries().next().value!
      unused.finalize()
      this.#statements.delete(oldest)
    }
    return statement
  }
}

/** What SQLite's result codes mean to callers. */
const meanings = new Map<number, ConstructorParameters<typeof DataError>>([
  [8, ['ReadOnly', 'This file may only be read']],
  [11, ['Damaged', 'This file is damaged']],
  [13, ['NoRoom', 'The device is full']],
  [26, ['Damaged', 'This is not a data file']],
])

function translated<T>(work: () => T): T {
  try {
    return work()
  } catch (cause) {
    const code = (cause as { resultCode?: number }).resultCode
    const meaning = code === undefined ? undefined : meanings.get(code & 255)
    throw meaning ? new DataError(meaning[0], meaning[1], { cause }) : cause
  }
}
