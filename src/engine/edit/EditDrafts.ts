import type { FileService } from '@/platform/files/files'
import { uniqueName } from '@/platform/files/uniqueName'
import { createQueue } from '@/platform/queue'
import type { DatasetRef, Feature, Value } from '../data/types'
import { type LayerRecord, layerRecord } from '../document/layerRecord'
import { layerSystem } from '../document/layerSystem'
import { findLayer, type PlacedLayer } from '../document/layerTree'
import { transformer, wgs84 } from '../geometry/crs'
import { isOnEarth } from '../geometry/localPlane'
import type { Geometry } from '../geometry/types'
import { firstPlotPlace, plotLayer, shownPlotLayer } from '../plot/plotLayer'
import type { PlotStyle } from '../plot/plotStyle'
import { type SelectedObject, selectedObject } from '../selection'
import type { Session } from '../session'
import { type DatasetMove, isMoved } from '../session/lastingRef'
import { type DatasetPlace, shownLayer } from '../workspace/shownLayer'
import { type DrawnKind, type DrawnStep, movedStep } from './drawing'
import { drawingLayer } from './drawingLayer'
import type { DrawTool } from './drawTool'
import { editLayer, fromEarth, refuseLocked } from './EditLayer'
import type { Editor } from './Editor'
import { isStored } from './isStored'
import type { Change } from './PendingEdit'
import { plotTool } from './plotTool'

export type DraftFiles = Pick<FileService, 'write' | 'readText' | 'remove' | 'list' | 'exists'>

/** An edit or a drawing that was neither written nor cancelled. */
export interface UnfinishedEdit {
  /** Its file. */
  id: string
  /** The dataset of the object that was edited or drawn, and its datasource. */
  dataset: string
  alias: string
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
  /** In longitudes and latitudes, or in the dataset's own numbers. */
  steps: DrawnStep[]
  /** Of a plot symbol. */
  style?: PlotStyle
  /** Name of the map whose first plot symbol it is: the layer that is to keep it is not made yet. */
  firstOf?: string
  /** What the object gets into its fields. */
  values?: Record<string, Value>
  /** The map lay nowhere on the earth. */
  isUnplaced?: true
}

interface Draft {
  begun: number
  objects: DraftObject[]
  drawing?: DraftDrawing
  /** New objects that were on their way into their datasets when the page died. */
  stores?: (DatasetRef & { shape: Geometry })[]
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
  #draft: Draft = { begun: 0, objects: [] }
  /** What the device doesn't have yet, by file; none: the file goes. */
  readonly #waiting = new Map<string, Draft | null>()
  readonly #inTurn = createQueue()

  constructor(session: Session, editor: Editor, files: DraftFiles) {
    this.#session = session
    this.#editor = editor
    this.#files = files
    session.events.on('datasetMoved', ({ from, to, until }) => {
      const move = { from, to }
      this.#draft = withMove(this.#draft, move)
      if (this.#file) void this.#keep(this.#draft)
      until(this.#inTurn(() => moveEdits(files, session.account, move, (id) => id === this.#file)))
    })
  }

  /** Tells that the drawing or the pending edit has changed. */
  record(): void {
    const { changes } = this.#editor.pending
    const drawing = this.#drawing()
    const isOver = changes.length === 0 && !drawing
    if (isOver && !this.#file) return
    const begun = this.#file ? this.#draft.begun : Date.now()
    this.#file ||= `${this.#folder}/${uniqueName(`${begun}.edit`)}`
    this.#draft = { begun, objects: changes.map(draftObject), drawing }
    void this.#keep(isOver ? null : this.#draft)
    if (isOver) this.#file = ''
  }

  /** Tells that these changes are about to be written. Settles when the device knows of the new objects among them. */
  async writing(changes: readonly Change[]): Promise<void> {
    const stores = changes.flatMap(({ layer: { ref }, before, after }) =>
      !before && after?.geometry ? [{ ...ref, shape: after.geometry }] : [],
    )
    if (this.#file && stores.length > 0) await this.#keep({ ...this.#draft, stores })
  }

  /** The edit goes from the map, but nobody has cancelled it. */
  leave(): void {
    this.#file = ''
  }

  /** Edits that can still be written, the newest first. The others are let go of: their objects have changed since. */
  async unfinished(): Promise<UnfinishedEdit[]> {
    await this.#inTurn(() => {})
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
        const { dataset, alias } = drawing ?? objects[0]
        edits.push({ id, dataset, alias, isDrawing: Boolean(drawing), begun })
      } else if (isUpToDate === false)
        await this.#files
          .remove(id)
          .catch((error: unknown) => console.warn(`An edit stays for now: ${error}`))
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
    const drawnOn = drawing && (await this.#layerFor(drawing))
    if (drawing?.style) {
      const tool = plotTool(this.#editor, drawing.style, async () => drawnOn!.path)
      this.#editor.use(tool, drawing.action)
    } else if (drawing) await this.#editor.setAction(drawing.action)
    this.#file = id
    this.#draft = draft
    if (changes.length > 0) this.#editor.pending.add(changes)
    if (drawnOn) {
      const layer = await editLayer(this.#session, drawnOn.path)
      const way = drawing.isUnplaced ? layer.fromData : fromEarth(layer)
      this.#editor.target = drawnOn.path
      const tool = this.#editor.drawing
      if (tool) tool.values = drawing.values
      tool?.resume(drawing.steps.map((step) => movedStep(step, way)))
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
    return folderOf(this.#session.account)
  }

  #drawing(): DraftDrawing | undefined {
    const { drawing, action, destination } = this.#editor
    const { document } = this.#session
    if (!drawing || !document || drawing.steps.index < 0) return undefined
    const { style } = drawing
    const firstOf = shownPlotLayer(document) ? undefined : drawing.mapName?.()
    try {
      const place = firstOf === undefined ? this.#placeFor(drawing) : firstPlotPlace(this.#session, firstOf)
      const system = layerSystem(document)
      const isUnplaced = isOnEarth(system) ? undefined : true
      const way = isUnplaced ? null : transformer(system, wgs84)
      const steps = drawing.steps.done.map((step) => movedStep(step, way))
      return { ...place, action, steps, style, firstOf, values: destination.values, isUnplaced }
    } catch (error) {
      console.warn(`A drawing without a place to go is not safe on the device: ${error}`)
      return undefined
    }
  }

  #placeFor({ kind, style }: DrawTool): DatasetPlace {
    const { document } = this.#session
    const plots = style && document && shownPlotLayer(document)
    const { target } = this.#editor.destination
    const { alias, dataset } = (plots ?? drawingLayer(this.#session, target, drawnTypes[kind])).layer
    const path = this.#session.path(alias)
    if (!path) throw new Error(`"${alias}" is not open`)
    return { path, alias, dataset }
  }

  async #layerFor(drawing: DraftDrawing): Promise<PlacedLayer> {
    if (drawing.firstOf === undefined) return shownLayer(this.#session, drawing)
    const path = await plotLayer(this.#session, drawing.firstOf)
    return findLayer(this.#session.document!, path)
  }

  #keep(draft: Draft | null): Promise<void> {
    this.#waiting.set(this.#file, draft)
    return this.#inTurn(() => this.#store()).catch((error: unknown) =>
      console.error('An edit is not safe on the device', error),
    )
  }

  async #store(): Promise<void> {
    for (const [file, draft] of this.#waiting) {
      this.#waiting.delete(file)
      if (draft) await this.#files.write(file, JSON.stringify(draft, packed))
      else await this.#files.remove(file)
    }
  }

  async #changeOf({ id, after, ...place }: DraftObject): Promise<Change> {
    const layer = await editLayer(this.#session, (await shownLayer(this.#session, place)).path)
    refuseLocked(layer)
    if (id === undefined) {
      const newId = this.#editor.pending.newId()
      return { layer, id: newId, before: null, after: { ...after!, id: newId } }
    }
    const [before] = await this.#session.data.features(layer.ref, [id])
    if (!before) throw new Error(`Object ${id} of "${place.dataset}" is no longer there`)
    return { layer, id, before, after: after && { ...before, geometry: after.geometry } }
  }

  /** An edit that was written, or overtaken by another one, must not come back. */
  async #isUpToDate({ objects, stores = [] }: Draft): Promise<boolean> {
    const { data } = this.#session
    for (const { path, dataset, shape } of stores)
      if (await isStored(data, { path, dataset }, shape)) return false
    for (const { path, dataset, id, before } of objects) {
      if (id === undefined) continue
      await data.openDatasource(path)
      const [stored] = await data.features({ path, dataset }, [id]).finally(() => data.closeDatasource(path))
      if (!stored || JSON.stringify(stored.geometry) !== JSON.stringify(before)) return false
    }
    return true
  }
}

const folderOf = (account: string) => `${account}/Data/Edits`

/** Edits that were left behind go on where their objects are now. One that `isOpen` is written anew in any case. */
export async function moveEdits(
  files: DraftFiles,
  account: string,
  move: DatasetMove,
  isOpen: (id: string) => boolean = () => false,
): Promise<void> {
  const folder = folderOf(account)
  if (!(await files.exists(folder))) return
  for (const { path: id } of await files.list(folder)) {
    if (isOpen(id)) continue
    const text = await files.readText(id)
    const draft = readDraft(text)
    const next = draft && JSON.stringify(withMove(draft, move), packed)
    if (next && next !== text) await files.write(id, next)
  }
}

function draftObject({ layer: { layer, ref }, id, before, after }: Change): DraftObject {
  const { id: _, original, ...kept } = after ?? { id }
  return {
    ...{ path: ref.path, alias: layer.alias, dataset: ref.dataset },
    ...(before && { id }),
    before: before?.geometry ?? null,
    after: after && (kept as DraftObject['after']),
  }
}

function withMove(draft: Draft, move: DatasetMove): Draft {
  const now = <T extends DatasetRef>(place: T): T => (isMoved(move, place) ? { ...place, ...move.to } : place)
  const { objects, drawing, stores } = draft
  return {
    ...draft,
    objects: objects.map(now),
    drawing: drawing && now(drawing),
    stores: stores?.map(now),
  }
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
