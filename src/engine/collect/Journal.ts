import type { FileService } from '@/platform/files/files'
import { createQueue } from '@/platform/queue'
import type { CollectorMode } from '../codes/OVCollectorType'
import type { Value } from '../data/types'
import type { DrawnStep } from '../edit/drawing'
import type { Geometry } from '../geometry/types'

export type JournalFiles = Pick<FileService, 'append' | 'readText' | 'remove' | 'list' | 'exists'>

/** What a collection under way is for. */
export interface JournalHead {
  mode: CollectorMode
  /** File of the datasource, its alias, and the dataset that the object will go to. */
  path: string
  alias: string
  dataset: string
  /** What the object gets into its fields because of where it goes. */
  values?: Record<string, Value>
  /** What the caller collects, in its own words. */
  purpose?: object
  /** The map showed the layer only for this. */
  isLent?: boolean
  /** Milliseconds since 1970. */
  begun: number
  /** Nobody has placed the dataset on the earth: positions are its own numbers. */
  isUnplaced?: true
}

/** One line of the file: how many steps still stand after an undo, the next step, or the objects on their way into their dataset. */
type Entry = { keep: number } | DrawnStep | { stores: Geometry[] | Geometry }

/** What a journal holds. */
export interface Track {
  head: JournalHead
  steps: DrawnStep[]
  /** The objects as their dataset was about to get them when the file ended. */
  stores?: Geometry[]
}

/**
 * Takes every position of a collection to the device as it comes, so that a page that dies takes nothing along.
 * Positions are longitudes and latitudes where there are such. Each line stands alone: one that was cut short is simply missing.
 */
export class Journal {
  readonly file: string
  readonly #files: JournalFiles
  #head: JournalHead
  /** What the file says by now; null when a failure leaves that open. */
  #written: readonly DrawnStep[] | null
  /** Since when, in ms since 1970, the device lacks something that was collected. */
  behindSince: number | undefined
  readonly #inTurn = createQueue()

  constructor(files: JournalFiles, file: string, head: JournalHead, written: readonly DrawnStep[] = []) {
    this.#files = files
    this.file = file
    this.#head = head
    this.#written = written
  }

  get head(): JournalHead {
    return this.#head
  }

  /** Settles when the device has it. Steps are told apart as objects. */
  record(steps: readonly DrawnStep[], kept: (step: DrawnStep) => DrawnStep): Promise<void> {
    return this.#inTurn(async () => {
      const before = this.#written ?? []
      let same = 0
      while (same < before.length && before[same] === steps[same]) same++
      const lines: (Entry | JournalHead)[] = steps.slice(same).map(kept)
      if (!this.#written || same < before.length) lines.unshift({ keep: same })
      if (before.length === 0 && steps.length > 0) {
        this.#head = { ...this.#head, begun: Date.now() }
        lines.unshift(this.#head)
      }
      if (lines.length === 0) return
      this.#written = null
      this.behindSince ??= Date.now()
      await this.#files.append(this.file, lines.map(journalLine).join(''))
      this.#written = steps
      this.behindSince = undefined
    })
  }

  /** Whoever takes the object up again goes on as was chosen last. */
  goOnWith(choice: Partial<JournalHead>): Promise<void> {
    return this.#inTurn(async () => {
      const head = { ...this.#head, ...choice }
      if (JSON.stringify(head) === JSON.stringify(this.#head)) return
      this.#head = head
      if (this.#written?.length) await this.#files.append(this.file, journalLine(this.#head))
    })
  }

  /** Tells that these objects are about to be written into their dataset. */
  storing(shapes: Geometry[]): Promise<void> {
    return this.#inTurn(() => this.#files.append(this.file, journalLine({ stores: shapes })))
  }

  remove(): Promise<void> {
    return this.#inTurn(async () => {
      this.#written = []
      this.behindSince = undefined
      await this.#files.remove(this.file)
    })
  }
}

/** How a journal's file says something more. */
export const journalLine = (entry: Entry | JournalHead): string => `\n${JSON.stringify(entry)}`

/** What a journal holds; null when not even its beginning can be read. */
export function readJournal(text: string): Track | null {
  let head: JournalHead | null = null
  let steps: DrawnStep[] = []
  let stores: Geometry[] | undefined
  for (const line of text.split('\n')) {
    const entry = parsed(line)
    if (!entry) continue
    // Older files have the one object alone.
    stores = 'stores' in entry ? [entry.stores].flat() : undefined
    if (stores) continue
    if ('mode' in entry) head = entry
    else if ('keep' in entry) steps = steps.slice(0, entry.keep)
    else if ('positions' in entry) steps.push(entry)
  }
  return head && { head, steps, stores }
}

function parsed(line: string): Entry | JournalHead | null {
  try {
    const value: unknown = JSON.parse(line)
    return typeof value === 'object' ? (value as Entry | JournalHead | null) : null
  } catch {
    return null
  }
}
