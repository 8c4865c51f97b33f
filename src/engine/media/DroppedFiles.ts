/*
 * Keeps a list of media files in the account's folder and later removes those that nothing shows
 * any more. Names are added by `note`, straight away or from a dataset or datasource; `clear` runs
 * when the map is replaced, gathers the names still shown and removes the rest. Both go through
 * one queue, since each reads the list and then changes it.
 */
import { files as deviceFiles, type FileService } from '@/platform/files/files'
import { createQueue } from '@/platform/queue'
import type { DatasetRef } from '../data/types'
import type { Session } from '../session'
import { filesOfDataset, filesOfDatasource } from './filesOfData'
import { fileNames } from './mediaFields'
import { ThingShelf } from './ThingShelf'

/**
 * Photos and films whose objects were deleted. They go once another map opens, when nothing can be undone any more, and
 * only if no object of the account shows them, nor the camera's picture.
 */
export class DroppedFiles {
  readonly #session: Session
  readonly #files: FileService
  readonly #inTurn = createQueue()

  constructor(session: Session, files: FileService) {
    this.#session = session
    this.#files = files
    session.events.on('mapReplaced', () => void this.clear())
  }

  /** Notes the files of objects that are no more. */
  async note(names: readonly string[]): Promise<void> {
    if (names.length === 0) return
    // The names join those already noted, each kept once. A failure is only warned about, so
    // callers needn't catch it.
    await this.#inTurn(async () => this.#write([...new Set([...(await this.#read()), ...names])])).catch(
      (error: unknown) => console.warn(`Photos of deleted objects stay on the device: ${error}`),
    )
  }

  async noteDataset(ref: DatasetRef): Promise<void> {
    // The names are read from the dataset itself, so this has to finish before its objects are
    // gone. If they can't be read, nothing is noted.
    await this.note(await filesOfDataset(this.#session.data, ref).catch(() => []))
  }

  async noteDatasource(path: string): Promise<void> {
    await this.note(await filesOfDatasource(this.#session.data, path).catch(() => []))
  }

  /** Whatever can't be looked through may show them all. */
  clear(): Promise<void> {
    // An error while looking through leaves this function before the first removal, so files and
    // list stay for another try.
    return this.#inTurn(async () => {
      const dropped = await this.#read()
      if (dropped.length === 0) return
      const { account } = this.#session
      const placed = await new ThingShelf(account, this.#files).all()
      // Only the last part of a path counts: "/account/Data/Media/a.jpg" is compared as "a.jpg",
      // as the list holds bare names.
      const shown = new Set(placed.flatMap(({ content }) => content.split('/').at(-1) ?? []))
      for (const folder of ['Label', 'Datasource'].map((name) => `${account}/Data/${name}`)) {
        if (!(await this.#files.exists(folder))) continue
        for (const { path } of await this.#files.listDeep(folder))
          if (/\.pqb$/i.test(path))
            for (const name of await filesOfDatasource(this.#session.data, path)) shown.add(name)
      }
      for (const name of dropped)
        if (!shown.has(name)) await this.#files.remove(`${account}/Data/Media/${name}`)
      // The list goes last, so that a removal failing halfway leaves the names noted.
      await this.#files.remove(this.#list)
    }).catch((error: unknown) => console.warn(`Photos of deleted objects stay on the device: ${error}`))
  }

  get #list(): string {
    return `${this.#session.account}/Data/Media/dropped.json`
  }
  async #read(): Promise<string[]> {
    return (await this.#files.exists(this.#list)) ? fileNames(await this.#files.readText(this.#list)) : []
  }
  #write(names: string[]): Promise<void> {
    return this.#files.write(this.#list, JSON.stringify(names))
  }
}

/**
 * One instance for each session: a second would listen to the same event and have a queue of its
 * own, so their writes could overtake each other. `files` counts only at the first call for a
 * session.
 */
const known = new WeakMap<Session, DroppedFiles>()

export function droppedFilesOf(session: Session, files: FileService = deviceFiles): DroppedFiles {
  const dropped = known.get(session) ?? new DroppedFiles(session, files)
  known.set(session, dropped)
  return dropped
}
