import type { FileService } from '@/platform/files/files'
import type { Feature } from '../data/types'
import type { Geometry } from '../geometry/types'
import { type SelectedObject, selectedObject } from '../selection'
import type { Session } from '../session'
import { type DatasetPlace, shownLayer } from '../workspace/shownLayer'
import { editLayer } from './EditLayer'
import type { Editor } from './Editor'
import type { Change } from './PendingEdit'

export type DraftFiles = Pick<FileService, 'write' | 'readText' | 'remove' | 'list' | 'exists'>

/** An edit that was neither written nor cancelled. */
export interface UnfinishedEdit {
  /** Its file. */
  id: string
  /** The dataset of the object that was edited. */
  dataset: string
  /** Milliseconds since 1970. */
  begun: number
}

/** What became of one object. An addition has no id, a deletion no `after`. Shapes are in the dataset's system. */
interface DraftObject extends DatasetPlace {
  id?: number
  before: Geometry | null
  after: Omit<Feature, 'id' | 'original'> | null
}

interface Draft {
  begun: number
  objects: DraftObject[]
}

/** Takes a pending edit to the device after every step, so that a page that dies takes nothing along. */
export class EditDrafts {
  readonly #session: Session
  readonly #editor: Editor
  readonly #files: DraftFiles
  /** Of the edit under way; empty while there is none. */
  #file = ''
  #begun = 0
  /** What the device doesn't have yet, by file; no text: the file goes. */
  readonly #waiting = new Map<string, string>()
  #last: Promise<void> = Promise.resolve()

  constructor(session: Session, editor: Editor, files: DraftFiles) {
    this.#session = session
    this.#editor = editor
    this.#files = files
  }

  /** Tells that the pending edit has changed. */
  record(): void {
    const { changes } = this.#editor.pending
    if (changes.length === 0 && !this.#file) return
    if (!this.#file) {
      this.#begun = Date.now()
      this.#file = `${this.#folder}/${this.#begun}.edit`
    }
    this.#waiting.set(this.#file, changes.length ? draftText(this.#begun, changes) : '')
    if (changes.length === 0) this.#file = ''
    this.#last = this.#last
      .then(() => this.#store())
      .catch((error: unknown) => console.error('An edit is not safe on the device', error))
  }

  /** The edit goes from the map, but nobody has cancelled it. */
  leave(): void {
    this.#file = ''
  }

  /** Edits that can still be written, the newest first. The others are let go of: their objects have changed since. */
  async unfinished(): Promise<UnfinishedEdit[]> {
    await this.#last
    if (!(await this.#files.exists(this.#folder))) return []
    const edits: UnfinishedEdit[] = []
    for (const { path: id } of await this.#files.list(this.#folder)) {
      if (id === this.#file) continue
      const draft = readDraft(await this.#files.readText(id))
      // Data that are there but can't be read right now may be read another time.
      const isGone = (error: Error) => (error.name === 'NotFound' ? false : undefined)
      const isUpToDate = draft !== null && (await this.#isUpToDate(draft).catch(isGone))
      if (draft && isUpToDate) edits.push({ id, dataset: draft.objects[0].dataset, begun: draft.begun })
      else if (isUpToDate === false) await this.#files.remove(id)
    }
    return edits.sort((a, b) => b.begun - a.begun)
  }

  /** Makes such an edit the pending one again and answers the object that it is about. */
  async resume(id: string): Promise<SelectedObject> {
    if (this.#editor.isUnsaved) throw new Error('Another edit is under way')
    const draft = readDraft(await this.#files.readText(id))
    if (!draft) throw new Error('This edit can no longer be read')
    const changes: Change[] = []
    for (const object of draft.objects) changes.push(await this.#changeOf(object))
    this.#file = id
    this.#begun = draft.begun
    this.#editor.pending.add(changes)
    const { layer, before, after } = changes.find((change) => change.before && change.after) ?? changes[0]
    const feature = (before ?? after)!
    if (before) this.#editor.selection.set([[layer.path, [before.id]]])
    this.#editor.edit({ layer, feature })
    return selectedObject(layer, feature)
  }

  discard(id: string): Promise<void> {
    return this.#files.remove(id)
  }

  get #folder(): string {
    return `${this.#session.account}/Data/Edits`
  }

  async #store(): Promise<void> {
    for (const [file, text] of this.#waiting) {
      this.#waiting.delete(file)
      if (text) await this.#files.write(file, text)
      else await this.#files.remove(file)
    }
  }

  async #changeOf({ id, after, ...place }: DraftObject): Promise<Change> {
    const layer = await editLayer(this.#session, (await shownLayer(this.#session, place)).path)
    if (id === undefined) {
      const newId = this.#editor.pending.newId()
      return { layer, id: newId, before: null, after: { ...after!, id: newId } }
    }
    const [before] = await this.#session.data.features(layer.ref, [id])
    if (!before) throw new Error(`Object ${id} of "${place.dataset}" is no longer there`)
    return { layer, id, before, after: after && { ...before, geometry: after.geometry } }
  }

  /** An edit that was written, or overtaken by another one, must not come back. */
  async #isUpToDate({ objects }: Draft): Promise<boolean> {
    const { data } = this.#session
    for (const { path, dataset, id, before } of objects) {
      if (id === undefined) continue
      await data.openDatasource(path)
      const [stored] = await data.features({ path, dataset }, [id]).finally(() => data.closeDatasource(path))
      if (!stored || JSON.stringify(stored.geometry) !== JSON.stringify(before)) return false
    }
    return true
  }
}

function draftText(begun: number, changes: readonly Change[]): string {
  const objects = changes.map(({ layer: { layer, ref }, id, before, after }): DraftObject => {
    const { id: _, original, ...kept } = after ?? { id }
    return {
      ...{ path: ref.path, alias: layer.alias, dataset: ref.dataset },
      ...(before && { id }),
      before: before?.geometry ?? null,
      after: after && (kept as DraftObject['after']),
    }
  })
  return JSON.stringify({ begun, objects } satisfies Draft, packed)
}

/** The files are our own, and each is written whole or not at all. */
function readDraft(text: string): Draft | null {
  try {
    return JSON.parse(text, unpacked)
  } catch {
    return null
  }
}

/** JSON has no words for long whole numbers and for bytes. */
function packed(_: string, value: unknown): unknown {
  if (typeof value === 'bigint') return { $whole: String(value) }
  return value instanceof Uint8Array ? { $bytes: [...value] } : value
}

function unpacked(_: string, value: { $whole?: string; $bytes?: number[] } | null): unknown {
  if (value?.$whole !== undefined) return BigInt(value.$whole)
  return value?.$bytes ? Uint8Array.from(value.$bytes) : value
}
