import { uniqueName } from '@/platform/files/uniqueName'
import { isStored } from '../edit/isStored'
import type { Geometry } from '../geometry/types'
import type { Session } from '../session'
import { type DatasetMove, isMoved } from '../session/lastingRef'
import { type JournalFiles, type JournalHead, journalLine, readJournal, type Track } from './Journal'

/** A collection that was begun and neither stored nor dropped. */
export interface UnfinishedTrack extends JournalHead {
  /** Its file. */
  id: string
  count: number
}

/** The journals of an account's collections. One whose file `isOpen` belongs to whoever is writing it. */
export class Tracks {
  readonly #session: Session
  readonly #files: JournalFiles
  readonly #isOpen: (file: string) => boolean

  constructor(session: Session, files: JournalFiles, isOpen: (file: string) => boolean) {
    this.#session = session
    this.#files = files
    this.#isOpen = isOpen
  }

  newFile({ begun }: JournalHead): string {
    return `${this.#folder}/${uniqueName(`${begun}.track`)}`
  }

  /** The newest first. Those that are stored, or hold nothing, are let go of. */
  async unfinished(): Promise<UnfinishedTrack[]> {
    if (!(await this.#files.exists(this.#folder))) return []
    const tracks: UnfinishedTrack[] = []
    for (const { path } of await this.#files.list(this.#folder)) {
      if (this.#isOpen(path)) continue
      const track = readJournal(await this.#files.readText(path))
      if (track && track.steps.length > 0 && !(await this.#isStored(track)))
        tracks.push({ ...track.head, id: path, count: track.steps.length })
      else
        await this.#files
          .remove(path)
          .catch((error: unknown) => console.warn(`A track stays for now: ${error}`))
    }
    return tracks.sort((a, b) => b.begun - a.begun)
  }

  /** What was collected for a dataset follows it to its new name and place. */
  async follow(move: DatasetMove): Promise<void> {
    for (const { id, count: _, ...head } of await this.unfinished())
      if (isMoved(move, head)) await this.#files.append(id, journalLine({ ...head, ...move.to }))
  }

  async #isStored({ head: { path, dataset }, stores }: Track): Promise<boolean> {
    if (!stores) return false
    // Without its datasource nobody can tell: better offered once too often.
    const find = (shape: Geometry) =>
      isStored(this.#session.data, { path, dataset }, shape).catch(() => false)
    for (const shape of stores) if (!(await find(shape))) return false
    return true
  }

  get #folder(): string {
    return `${this.#session.account}/Data/Tracks`
  }
}
