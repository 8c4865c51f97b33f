import { createListeners } from '@/platform/listeners'
import type { MergeMode, TableCell, TableColumn, TableContent, TablePage } from '../attributePages'
import { missingPage, pageSize, withinLimit } from './rowWindow'

export type Row = readonly TableCell[]
export type RowId = string | number

export interface RowSource {
  /** Loads a page and answers the table with it. */
  page(table: TableContent, page: number, size: number, mode: MergeMode): Promise<TablePage>
  /** Place of an object in the whole table; nothing when only a look at every row could tell. */
  placeOf?(id: RowId): Promise<number | undefined>
}

export interface ChosenRow {
  id: RowId
  /** Place in the whole table; -1 while that isn't known. */
  index: number
  row: Row
}

export interface RowsState {
  head: readonly TableColumn[]
  /** The rows that are held, and the place of the first of them. */
  rows: readonly Row[]
  start: number
  total: number
  /** Something has been loaded. */
  isLoaded: boolean
  chosen?: ChosenRow
}

/** What holds from the moment that the rows are there. */
interface Next {
  source?: RowSource
  sight?: { first: number; last: number }
  changes?: Partial<RowsState>
}

export interface NewValue {
  ovID?: RowId
  name: string
  value: TableCell['value']
  edit?: object
}

export const idOf = (row: Row): RowId => row[0]?.value as RowId
const isSame = (one?: RowId, other?: RowId) => String(one) === String(other)

const empty: RowsState = { head: [], rows: [], start: 0, total: 0, isLoaded: false }

/**
 * The part of an attribute table around what is in sight. Each load makes the earlier ones void: an answer that comes
 * late, from another page, sort order or layer, never fills the table.
 */
export class AttributeRows {
  state = empty
  #source: RowSource
  #sight = { first: 0, last: 0 }
  #turn = 0
  /** The turn that is loading, if any. */
  #loading: number | undefined
  readonly #listeners = createListeners()
  readonly #onFault: (error: unknown) => void

  constructor(source: RowSource, onFault: (error: unknown) => void) {
    this.#source = source
    this.#onFault = onFault
  }

  readonly subscribe = this.#listeners.add
  readonly getState = () => this.state

  #set(changes: Partial<RowsState>): void {
    const { head } = this.state
    const next = { ...this.state, ...changes }
    // A head that says the same stays the same, so that no column is drawn anew.
    if (JSON.stringify(next.head) === JSON.stringify(head)) next.head = head
    const [only] = next.total === 1 ? next.rows : []
    const chosen = only ? { id: idOf(only), index: 0, row: only } : next.chosen && placed(next.chosen, next)
    this.state = { ...next, chosen }
    this.#listeners.tell()
  }

  /** Begins anew with the first rows of another source, or of the same one. What was there stays until they come. */
  open(source: RowSource = this.#source): Promise<boolean> {
    return this.#replace(0, 0, { source, sight: { first: 0, last: 0 }, changes: { chosen: undefined } })
  }

  /** Reads again what is in sight. */
  reload(): Promise<boolean> {
    const { first, last } = this.#sight
    return this.#replace(Math.floor(first / pageSize), Math.floor(last / pageSize))
  }

  /** Says which rows the user looks at. What is missing there is loaded. */
  see(first: number, last: number): void {
    this.#sight = { first, last }
    if (this.#loading !== this.#turn) void this.#fill()
  }

  async #fill(): Promise<void> {
    const missing = missingPage(this.state, this.#sight, this.state.total)
    if (!missing) return
    const { page, mode } = missing
    if (mode === 'reset') return void (await this.#replace(page, page))
    const { head, start, rows } = this.state
    // The last page may have been shorter than it is now.
    const whole = mode === 'loadMore' ? rows.slice(0, page * pageSize - start) : rows
    const answer = await this.#load(this.#source, { head, data: whole } as TableContent, page, mode)
    if (!answer) return
    const { attributes, total, resLength } = answer
    const joined = withinLimit<Row>(attributes.data, mode === 'refresh' ? page * pageSize : start, mode)
    this.#set({ ...joined, head: attributes.head, total })
    if (resLength > 0) void this.#fill()
  }

  /** Holds these pages alone. False when they could not be loaded, or something else was wanted meanwhile. */
  async #replace(first: number, last: number, next: Next = {}): Promise<boolean> {
    const { source = this.#source, changes } = next
    const turn = ++this.#turn
    let table = { head: this.state.head, data: [] } as unknown as TableContent
    let total = 0
    for (let page = first; page <= last; page++) {
      const answer = await this.#load(source, table, page, page === first ? 'reset' : 'loadMore', turn)
      if (!answer) return false
      table = answer.attributes
      total = answer.total
      if (answer.resLength < pageSize) break
    }
    const lastPage = Math.floor((total - 1) / pageSize)
    if (table.data.length === 0 && total > 0 && lastPage < first)
      return this.#replace(lastPage, lastPage, next)
    const { head, data: rows } = table
    this.#source = source
    this.#sight = next.sight ?? this.#sight
    this.#set({ head, rows, start: rows.length ? first * pageSize : 0, total, isLoaded: true, ...changes })
    void this.#fill()
    return true
  }

  async #load(
    source: RowSource,
    table: TableContent,
    page: number,
    mode: MergeMode,
    turn = ++this.#turn,
  ): Promise<TablePage | undefined> {
    this.#loading = turn
    try {
      const answer = await source.page(table, page, pageSize, mode)
      return turn === this.#turn ? answer : undefined
    } catch (error) {
      if (turn === this.#turn) this.#onFault(error)
      return undefined
    } finally {
      if (this.#loading === turn) this.#loading = undefined
    }
  }

  choose(index: number | undefined): void {
    const row = index === undefined ? undefined : this.state.rows[index - this.state.start]
    this.#set({ chosen: row && { id: idOf(row), index: index!, row } })
  }

  /** Chooses a row wherever it is. False when it can't be loaded. */
  async locate(index: number): Promise<boolean> {
    const { start, rows } = this.state
    if (index < start || index >= start + rows.length) return this.#loadAround(index)
    this.choose(index)
    return true
  }

  /** Chooses an object wherever it is, and answers its place in the whole table, where that can be told. */
  async locateObject(id: RowId): Promise<number | undefined> {
    const held = heldPlace(this.state, id)
    if (held !== undefined) {
      this.choose(held)
      return held
    }
    const place = await this.#source.placeOf?.(id)
    // In a sorted table an edit may have moved it, so what is held at that place is another object.
    return place !== undefined && (await this.#loadAround(place)) ? place : undefined
  }

  async #loadAround(index: number): Promise<boolean> {
    const page = Math.floor(index / pageSize)
    if (!(await this.#replace(page, page, { sight: { first: index, last: index } }))) return false
    this.choose(index)
    return true
  }

  /**
   * Shows other values. They go by object and field: the rows may have moved since. What became of an edit shows only where
   * no later one has taken its place.
   */
  patch(values: readonly NewValue[], outcomeOf?: object): void {
    const rows = this.state.rows.map((row) => {
      const changes = values.filter(({ ovID }) => isSame(ovID, idOf(row)))
      if (changes.length === 0) return row
      return row.map((cell, column) => {
        const change = column > 0 && changes.findLast(({ name }) => name === cell.name)
        if (!change || (outcomeOf && cell.edit !== outcomeOf)) return cell
        return { ...cell, value: change.value, edit: change.edit }
      })
    })
    this.#set({ rows })
  }
}

function heldPlace({ rows, start }: RowsState, id: RowId): number | undefined {
  const place = rows.findIndex((row) => isSame(idOf(row), id))
  return place < 0 ? undefined : start + place
}

/** The chosen object keeps being chosen wherever it has moved. */
function placed(chosen: ChosenRow, state: RowsState): ChosenRow {
  const index = heldPlace(state, chosen.id)
  return index === undefined ? chosen : { ...chosen, index, row: state.rows[index - state.start]! }
}
