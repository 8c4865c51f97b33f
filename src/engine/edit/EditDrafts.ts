import type { FileService } from '@/platform/files/files'
import type { Feature } from '../data/types'
import { type LayerRecord, layerRecord } from '../document/layerRecord'
import { transformer, wgs84 } from '../geometry/crs'
import type { Geometry } from '../geometry/types'
import { type SelectedObject, selectedObject } from '../selection'
import type { Session } from '../session'
import { type DatasetPlace, shownLayer } from '../workspace/shownLayer'
import { type DrawnKind, type DrawnStep, movedStep } from './drawing'
import { drawingLayer } from './drawingLayer'
import { editLayer } from './EditLayer'
import type { Editor } from './Editor'
import type { Change } from './PendingEdit'

export type DraftFiles = Pick<FileService, 'write' | 'readText' | 'remove' | 'list' | 'exists'>

/** An edit or a drawing that was neither written nor cancelled. */
export interface UnfinishedEdit {
  /** Its file. */
  id: string
  /** The dataset of the object that was edited or drawn. */
  dataset: string
  isDrawing: boolean
  /** Milliseconds since 1970. */
  begun: number
}

/** What became of one object. An addition has no id, a deletion no `after`. Shapes are in the dataset's system. */
interface DraftObject extends DatasetPlace {
  id?: number
  before: Geometry | null
  after: Omit<Feature, 'id' | 'original'> | null
}

/** A new object that is still being drawn. */
interface DraftDrawing extends DatasetPlace {
  /** What fingers did. */
  action: number
  /** In longitudes and latitudes. */
  steps: DrawnStep[]
}

interface Draft {
  begun: number
  objects: DraftObject[]
  drawing?: DraftDrawing
}

const drawnTypes = { point: 'Point', line: 'LineString', region: 'Polygon' } as const satisfies Record<
  DrawnKind,
  Geometry['type']
>

/** Takes drawing and pending edit to the device after every step, so that a page that dies takes nothing along. */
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

  /** Tells that the drawing or the pending edit has changed. */
  record(): void {
    const { changes } = this.#editor.pending
    const drawing = this.#drawing()
    const isOver = changes.length === 0 && !drawing
    if (isOver && !this.#file) return
    if (!this.#file) {
      this.#begun = Date.now()
      this.#file = `${this.#folder}/${this.#begun}.edit`
    }
    this.#waiting.set(this.#file, isOver ? '' : draftText(this.#begun, changes, drawing))
    if (isOver) this.#file = ''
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
      if (draft && isUpToDate) {
        const { begun, objects, drawing } = draft
        edits.push({ id, dataset: (drawing ?? objects[0]).dataset, isDrawing: Boolean(drawing), begun })
      } else if (isUpToDate === false) await this.#files.remove(id)
    }
    return edits.sort((a, b) => b.begun - a.begun)
  }

  /** Makes such an edit the pending one again. Answers the object that it is about, or the layer that is drawn on. */
  async resume(id: string): Promise<SelectedObject | { drawnOn: LayerRecord }> {
    if (this.#editor.isUnsaved) throw new Error('Another edit is under way')
    const draft = readDraft(await this.#files.readText(id))
    if (!draft) throw new Error('This edit can no longer be read')
    const changes: Change[] = []
    for (const object of draft.objects) changes.push(await this.#changeOf(object))
    const { drawing } = draft
    const drawnOn = drawing && (await shownLayer(this.#session, drawing))
    if (drawing) await this.#editor.setAction(drawing.action)
    this.#file = id
    this.#begun = draft.begun
    if (changes.length > 0) this.#editor.pending.add(changes)
    if (drawnOn) {
      const way = transformer(wgs84, this.#session.document!.crs)
      this.#editor.target = drawnOn.path
      this.#editor.drawing?.resume(drawing.steps.map((step) => movedStep(step, way)))
      return { drawnOn: layerRecord(drawnOn) }
    }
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

  #drawing(): DraftDrawing | undefined {
    const { drawing, action, target } = this.#editor
    const { document } = this.#session
    if (!drawing || !document || drawing.steps.index < 0) return undefined
    try {
      const { layer } = drawingLayer(this.#session, target, drawnTypes[drawing.kind])
      const { alias, dataset } = layer
      const path = this.#session.path(alias)
      if (!path) throw new Error(`"${alias}" is not open`)
      const way = transformer(document.crs, wgs84)
      return { path, alias, dataset, action, steps: drawing.steps.done.map((step) => movedStep(step, way)) }
    } catch (error) {
      console.warn(`A drawing without a place to go is not safe on the device: ${error}`)
      return undefined
    }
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

function draftText(begun: number, changes: readonly Change[], drawing?: DraftDrawing): string {
  const objects = changes.map(({ layer: { layer, ref }, id, before, after }): DraftObject => {
    const { id: _, original, ...kept } = after ?? { id }
    return {
      ...{ path: ref.path, alias: layer.alias, dataset: ref.dataset },
      ...(before && { id }),
      before: before?.geometry ?? null,
      after: after && (kept as DraftObject['after']),
    }
  })
  return JSON.stringify({ begun, objects, drawing } satisfies Draft, packed)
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
