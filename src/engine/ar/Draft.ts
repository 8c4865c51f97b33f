import type { FileService } from '@/platform/files/files'
import { uniqueName } from '@/platform/files/uniqueName'
import { createQueue } from '@/platform/queue'
import { type Entry, folderOf, type Head, readDraft } from '../collect/pictureDrafts'
import { isStored } from '../edit/isStored'
import type { Session } from '../session'
import { inDataset, shapesOf, storeShapes } from './storePlaces'

export type DraftFiles = Pick<FileService, 'append' | 'readText' | 'remove' | 'list' | 'exists'>

/** Takes what is drawn or walked to the device as it comes: a page that dies, or a phone that gets too hot, takes nothing along. */
export class Draft {
  readonly #files: DraftFiles
  readonly #path: string
  readonly #inTurn = createQueue()
  #head: Head
  #isBegun = false

  constructor(session: Session, files: DraftFiles, head: Head) {
    this.#files = files
    this.#path = `${folderOf(session.account)}/${uniqueName(`${head.shape}.draft`)}`
    this.#head = head
  }

  keep(entry: Exclude<Entry, { head: Head }>): void {
    this.#inTurn(async () => {
      const entries: Entry[] = this.#isBegun ? [entry] : [{ head: this.#head }, entry]
      await this.#files.append(this.#path, entries.map((each) => `${JSON.stringify(each)}\n`).join(''))
      this.#isBegun = true
    }).catch((error: unknown) => console.error(`A drawing is not safe: ${error}`))
  }

  remove(): Promise<void> {
    return this.#inTurn(async () => {
      this.#isBegun = false
      await this.#files.remove(this.#path)
    })
  }
}

/** Stores what a dead page had left behind. Answers how many drawings and walks came out of it. */
export async function storeDrafts(session: Session, files: DraftFiles): Promise<number> {
  const folder = folderOf(session.account)
  if (!(await files.exists(folder))) return 0
  let count = 0
  for (const { path } of await files.list(folder)) {
    const draft = readDraft(await files.readText(path))
    try {
      if (draft && (await storeDraft(session, draft))) count++
      await files.remove(path)
    } catch (error) {
      // It waits for a better time.
      console.warn(`A drawing that was left behind can't be stored: ${error}`)
    }
  }
  return count
}

async function storeDraft(session: Session, { head, places }: ReturnType<typeof readDraft> & object) {
  const shapes = shapesOf(head.shape, places)
  if (shapes.length === 0) return false
  await session.openDatasource(head.alias, head.path)
  const wanted = await inDataset(session, head, shapes)
  const missing = []
  for (const shape of wanted) if (!(await isStored(session.data, head, shape))) missing.push(shape)
  if (missing.length > 0) await storeShapes(session, head, missing, head.values)
  return missing.length > 0
}
