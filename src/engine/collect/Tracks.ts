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

  follow(move: DatasetMove): Promise<void> {
    return moveTracks(this.#files, this.#session.account, move, this.#isOpen)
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
    return folderOf(this.#session.account)
  }
}

const folderOf = (account: string) => `${account}/Data/Tracks`

/** What was collected for a dataset follows it to its new name and place. */
export async function moveTracks(
  files: JournalFiles,
  account: string,
  move: DatasetMove,
  isOpen: (file: string) => boolean = () => false,
): Promise<void> {
  const folder = folderOf(account)
  if (!(await files.exists(folder))) return
  for (const { path } of await files.list(folder)) {
    const track = isOpen(path) ? null : readJournal(await files.readText(path))
    if (!track || !isMoved(move, track.head)) continue
    const { head, stores } = track
    const lines = [{ ...head, ...move.to }, ...(stores ? [{ stores }] : [])]
    await files.append(path, lines.map(journalLine).join(''))
  }
}
