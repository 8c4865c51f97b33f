import { createQueue } from '@/platform/queue'
import { Action } from '../codes/Action'
import { DatasetType } from '../codes/DatasetType'
import type { DatasetRef, Feature, Value } from '../data/types'
import { layerSystem } from '../document/layerSystem'
import { layersShowing } from '../document/layersShowing'
import type { ObjectStyle } from '../document/style'
import { worldWidth } from '../geometry/aroundEarth'
import type { CoordinateSystem, Geometry } from '../geometry/types'
import type { Measurement } from '../measure/measure'
import { gripOf, withGrip } from '../plot/grip'
import { controlLine } from '../plot/plotGeometry'
import type { PlotStyle } from '../plot/plotStyle'
import { type Selection, selectionOf } from '../selection'
import type { History, Session } from '../session'
import { isGone } from '../session/lastingRef'
import type { TouchTool } from '../view/types'
import { actionTools } from './actionTools'
import { drawnGeometry } from './drawing'
import { drawingLayer } from './drawingLayer'
import type { DrawTool } from './drawTool'
import type { EditDrafts } from './EditDrafts'
import { type EditLayer, editLayer, refuseNew, showLayer } from './EditLayer'
import { Highlight } from './Highlight'
import { inOnePiece } from './inOnePiece'
import { editedLook } from './looks'
import type { Meant, Touched } from './objectAt'
import { type Change, PendingEdit } from './PendingEdit'
import { markedItems, pendingItems } from './shownEdit'
import { isCrossed, soundShape, withSoundShape } from './soundShape'
import { byDatasource, reversed, storeChanges } from './storeChanges'

/** A drawing taken out of its tool, so that the next one can begin. */
export interface Drawing {
  /** In the map's system. */
  geometry: Geometry
  /** Its own look, as a plot symbol has one. */
  style?: PlotStyle
  /** Makes the layer that keeps it, where a map has none yet, and answers its path; absent: the editor's target. */
  layer?(): Promise<string>
  /** Puts it back when it could not be kept. */
  giveBack(): void
}

interface Destination {
  /** A dataset or a layer. */
  target: string
  values: Record<string, Value>
}

/** What fingers do while an action is on, and what belongs to it. */
export interface Tool extends TouchTool {
  /** What undo and redo take back and forth while something is drawn. */
  readonly steps?: History
  /** What is drawn becomes an object of its own. */
  readonly creates?: DrawTool
  /** Drops what the tool has drawn and takes it off the map. */
  end?(): void
  /** How the edited object stands out; without it, it looks like any selected one. */
  readonly shows?: 'outline' | 'vertices'
}

/**
 * Everything that fingers change in the open map's data. A drawing lasts as long as its tool; changes of objects
 * stay pending over all tools until they are written or cancelled.
 */
export class Editor {
  readonly session: Session
  readonly selection: Selection
  readonly pending = new PendingEdit(() => this.#pendingChanged())
  readonly highlight: Highlight
  /** The dataset or layer that takes what is drawn, as last named by a caller. */
  target = ''
  /** What each drawn object gets into its fields. */
  values: Record<string, Value> = {}
  /** Path of the only layer in which fingers select and draw, whatever the target is; empty: in all that allow it. */
  onlyLayer = ''
  /** What fingers that select are to find. */
  meant: Meant | undefined
  /** Keeps drawing and edit safe. It is told of every change, and when another map takes both off the screen. */
  drafts: Pick<EditDrafts, 'record' | 'writing' | 'leave'> | null = null
  /** Told of lengths, areas and angles while they are measured. */
  onMeasured: (measurement: Measurement) => void = () => {}

  #action: number = Action.PAN
  #tool: Tool | null = null
  #subject: Touched | null = null
  #held = false
  /** Drawings of their own look that no layer has yet: making the first one takes its time. */
  readonly #taken = new Set<Drawing>()
  /** Edits on their way into their datasources. */
  #writing = 0
  #hidden = new Map<string, number[]>()
  #cancelled = 0
  #steps = 0
  /** What others have changed, by dataset and id: the last own step before that. */
  readonly #theirs = new Map<DatasetRef, Map<number, number>>()
  readonly #inTurn = createQueue()

  constructor(session: Session) {
    this.session = session
    this.selection = selectionOf(session)
    this.highlight = new Highlight(session, this.selection, this.pending)
    session.events.on('mapReplaced', () => {
      this.drafts?.leave()
      this.use(null)
      this.cancel()
      this.target = ''
      this.onlyLayer = ''
      this.values = {}
    })
    session.events.on('viewReplaced', () => {
      session.view?.setTool(this.#tool)
      this.#hidden = new Map()
      this.show()
    })
    session.events.on('dataChanged', (dataset) => this.#reload(dataset))
    let shownIn: CoordinateSystem | null = null
    session.onDocument((document) => {
      const system = document && layerSystem(document)
      if (system === shownIn) return
      shownIn = system
      this.show()
    })
  }

  get action(): number {
    return this.#action
  }

  /** Whether something was drawn or changed that nobody has written yet. */
  get isUnsaved(): boolean {
    return (this.drawing?.steps.index ?? -1) >= 0 || this.pending.changes.length > 0
  }

  /** The same once every change that fingers asked for is worked out: a first split takes its time. */
  hasUnsaved(): Promise<boolean> {
    return this.#inTurn(async () => this.isUnsaved)
  }

  /** Whether a region was drawn or changed so that its edge crosses itself. */
  hasCrossing(): Promise<boolean> {
    return this.#inTurn(async () => {
      const drawn = this.drawing && drawnGeometry(this.drawing.kind, this.drawing.steps.done)
      const changed = this.pending.changes.map(({ after }) => after?.geometry)
      const crossings = [drawn, ...changed].map((shape) => shape && isCrossed(shape))
      return (await Promise.all(crossings)).includes(true)
    })
  }

  /** Where a drawing goes now, and with what in its fields. */
  get destination(): Destination {
    return { target: this.onlyLayer || this.target, values: this.drawing?.values ?? this.values }
  }

  /** The drawing under way that is to become an object. */
  get drawing(): DrawTool | null {
    return this.#tool?.creates ?? null
  }

  /** Another action drops a drawing, also when it is the same one again; a pending edit stays. */
  async setAction(action: number, meant?: Meant): Promise<void> {
    this.meant = meant
    this.use(actionTools[action]?.(this) ?? null, action)
    if (this.#tool?.shows && !this.#subject && this.selection.layers.size === 1) {
      const [[path, ids]] = this.selection.layers
      if (ids.length === 1) await this.appoint(path, ids[0])
    }
  }

  /** Gives the fingers to a tool. */
  use(tool: Tool | null, action: number = Action.PAN): void {
    this.#tool?.end?.()
    this.#tool = tool
    this.#action = action
    this.#held = false
    this.session.view?.setTool(tool)
    this.show()
  }

  /** The object that the tools work on, as the pending edit leaves it. */
  get subject(): Touched | null {
    if (!this.#subject) return null
    const { layer, feature } = this.#subject
    if (!this.pending.touches(layer, feature.id)) return this.#subject
    const present = this.pending.features(layer).find(({ id }) => id === feature.id)
    return present ? { layer, feature: present } : null
  }

  async appoint(layerPath: string, id: number): Promise<boolean> {
    const object = await this.find(layerPath, id)
    this.edit(object)
    return object !== null
  }

  /** An object as it is stored. */
  async find(layerPath: string, id: number): Promise<Touched | null> {
    const layer = await editLayer(this.session, layerPath)
    const [feature] = await this.session.data.features(layer.ref, [id])
    return feature ? { layer, feature } : null
  }

  edit(subject: Touched | null): void {
    this.#subject = subject
    this.show()
  }

  /** Takes the edited object off the map while a tool draws it itself. */
  hold(held: boolean): void {
    this.#held = held
    this.show()
  }

  /**
   * Works out changes of the edited object and makes them one step. What fingers ask for happens in order; what
   * can't be worked out changes nothing.
   */
  change(work: (subject: Touched) => Promise<Change[]> | Change[]): Promise<void> {
    const asked = this.#cancelled
    return this.#inTurn(async () => {
      const { subject } = this
      const changes = subject ? await inOnePiece(subject, work) : []
      if (changes.length > 0 && asked === this.#cancelled) this.pending.add(changes)
    }).catch((error: unknown) => console.error('An object could not be changed', error))
  }

  /** The usual change: the edited object gets another shape, a plot symbol other control points. */
  reshape(
    shape: (geometry: Geometry, layer: EditLayer) => Promise<Geometry | null> | Geometry | null,
  ): Promise<void> {
    return this.change(async ({ layer, feature }) => {
      const grip = gripOf(feature)
      const next = grip && (await shape(grip, layer))
      if (!next || next === grip) return []
      return [{ layer, id: feature.id, before: feature, after: withGrip(feature, next, layer) }]
    })
  }

  /**
   * Writes what was drawn and every pending change, one transaction for each datasource. A failure leaves all
   * that was not written pending and visible. False when there is nothing to write.
   */
  submit(): Promise<boolean> {
    this.#writing++
    // The tool may be gone before its turn comes.
    const { destination } = this
    const drawing = this.drawing?.take() ?? null
    if (drawing?.style) this.#taken.add(drawing)
    this.#showTaken()
    return this.#inTurn(() => this.#writeAll(drawing, destination))
  }

  async #writeAll(drawing: Drawing | null, destination: Destination): Promise<boolean> {
    try {
      if (drawing) await this.#keep(drawing, destination)
      const changes = (await Promise.all(this.pending.changes.map(withSoundShape))).filter(isWorthWriting)
      await this.drafts?.writing(changes)
      for (const each of byDatasource(changes)) {
        this.#follow(await this.write(each))
        this.pending.forget(each[0].layer.ref.path)
      }
      if (changes.length === 0) this.pending.clear()
      return changes.length > 0
    } finally {
      this.#writing--
      this.#pendingChanged()
    }
  }

  #pendingChanged(): void {
    this.show()
    this.keepSafe()
  }

  /** What is being written stays on the device as it was before. */
  keepSafe(): void {
    if (this.#writing === 0) this.drafts?.record()
  }

  /** Drops the drawing and the pending edit: every object is again as it is stored. */
  cancel(): void {
    this.#cancelled++
    this.#tool?.steps?.clear()
    this.pending.clear()
    this.edit(null)
  }

  /** Deletes stored objects at once. */
  async remove(layerPath: string, ids: readonly number[]): Promise<boolean> {
    const layer = await editLayer(this.session, layerPath)
    const features = await this.session.data.features(layer.ref, [...ids])
    if (features.length === 0) return false
    await this.write(features.map((feature) => ({ layer, id: feature.id, before: feature, after: null })))
    this.selection.drop(layer.path, ids)
    return true
  }

  /** Writes a new object at once and answers its id. */
  async add(layerPath: string, feature: Omit<Feature, 'id'>): Promise<number> {
    const [id] = await this.addAll(layerPath, [feature])
    return id
  }

  /** Writes new objects together: all of them, or none. Each is a step of its own in the history. */
  async addAll(layerPath: string, features: readonly Omit<Feature, 'id'>[]): Promise<number[]> {
    const layer = await editLayer(this.session, layerPath)
    showLayer(this.session, layer.path)
    const changes = features.map((feature) =>
      withSoundShape({ layer, id: 0, before: null, after: { ...feature, id: 0 } }),
    )
    const stored = await this.#store(await Promise.all(changes))
    for (const change of stored) this.#remember([change])
    return stored.map(({ id }) => id)
  }

  /** Gives a stored object another look at once. False where objects have none of their own. */
  async restyle(layerPath: string, id: number, style: (object: Touched) => ObjectStyle): Promise<boolean> {
    const object = await this.find(layerPath, id)
    if (!object) return false
    const { layer, feature } = object
    if (layer.layer.type !== DatasetType.CAD && layer.layer.type !== DatasetType.TEXT) return false
    const after = { ...feature, style: style(object) }
    await this.write([{ layer, id, before: feature, after, part: 'style' }])
    this.pending.restyle(layer, id, after.style)
    return true
  }

  /** Writes changes of one datasource at once, as one step of the history. Answers them with the ids of new objects. */
  async write(changes: Change[]): Promise<Change[]> {
    const stored = await this.#store(changes)
    this.#remember(stored)
    return stored
  }

  #remember(stored: readonly Change[]): void {
    const back = reversed(stored)
    const step = ++this.#steps
    const own = ({ layer: { ref }, id }: Change) =>
      !isGone(ref) && (this.#theirs.get(ref)?.get(id) ?? 0) < step
    this.session.history.add({
      undo: async () => void (await this.#store(back.filter(own))),
      redo: async () => void (await this.#store(stored.filter(own))),
    })
  }

  /** Writes what somebody else did: no undo takes it back, and earlier steps leave these objects alone. */
  async writeTheirs(changes: Change[]): Promise<void> {
    for (const { layer, id } of await storeChanges(this.session, changes))
      this.#theirs.set(layer.ref, (this.#theirs.get(layer.ref) ?? new Map()).set(id, this.#steps))
  }

  /** Whatever way an object of the map was drawn, changed or deleted by, this tells it: by the event "objectsStored". */
  async #store(changes: Change[]): Promise<Change[]> {
    if (changes.length === 0) return []
    const stored = await storeChanges(this.session, changes)
    this.session.events.emit('objectsStored', stored)
    return stored
  }

  /** Undo and redo belong to whatever is going on: a drawing, a pending edit, or else the map. */
  lendHistory(): void {
    const drawn = this.#tool?.steps
    this.session.history.lend(drawn?.count ? drawn : this.pending.count > 0 ? this.pending : null)
  }

  /** Draws the pending edit and the edited object. */
  show(): void {
    this.lendHistory()
    const { view } = this.session
    if (!view) return
    const { subject } = this
    const shown = this.#tool?.shows
    const changed = this.pending.changes.map(({ layer, id, after }) => ({ layer, id, after }))
    // Touches snap to what the map draws: an object's own vertices must not hold back one that is being moved.
    const isDrawnHere = shown === 'vertices' || this.#held
    if (subject && isDrawnHere && !this.pending.touches(subject.layer, subject.feature.id))
      changed.push({ layer: subject.layer, id: subject.feature.id, after: subject.feature })
    this.#hide(changed)

    const held = this.#held ? subject : null
    const isHeld = ({ layer, id }: { layer: EditLayer; id: number }) =>
      layer.ref === held?.layer.ref && id === held.feature.id
    view.setOverlay('edit', pendingItems(changed.filter((object) => !isHeld(object))))
    const outline = subject && shown && !held ? markedItems(subject.layer, subject.feature, editedLook) : []
    view.setOverlay(
      'subject',
      outline.map((item) => ({ ...item, handles: shown === 'vertices' })),
    )
    this.highlight.show(shown ? subject : null)
  }

  /** Tells the map which objects are drawn here instead: in each layer that shows them, as a theme beside the plain one. */
  #hide(objects: readonly Pick<Change, 'layer' | 'id'>[]): void {
    const next = new Map<string, number[]>()
    const { document } = this.session
    for (const ref of new Set(document && objects.map(({ layer }) => layer.ref))) {
      const ids = objects.filter(({ layer, id }) => layer.ref === ref && id > 0).map(({ id }) => id)
      for (const { layer } of layersShowing(document!, ref)) next.set(layer.name, ids)
    }
    for (const layer of new Set([...this.#hidden.keys(), ...next.keys()])) {
      const ids = next.get(layer) ?? []
      if (String(ids) !== String(this.#hidden.get(layer) ?? [])) this.session.view?.hide(layer, ids)
    }
    this.#hidden = next
  }

  /** A drawing becomes a pending new object, so that a failure to write it loses nothing. */
  #showTaken(): void {
    const items = [...this.#taken].map(({ geometry, style }) => ({
      geometry: controlLine(geometry),
      style: style!,
    }))
    this.session.view?.setOverlay('taken', items)
  }

  async #keep(drawing: Drawing, { target, values }: Destination): Promise<void> {
    const { geometry, style, layer: make, giveBack } = drawing
    try {
      const path = (await make?.()) ?? drawingLayer(this.session, target, geometry.type).path
      const layer = await editLayer(this.session, path)
      refuseNew(this.session, layer)
      const shape = layer.fromMap(geometry)
      // Its corners may all lie in one line: it is still to become a region.
      if (!(await soundShape(shape, worldWidth(layer.crs)))) return giveBack()
      showLayer(this.session, layer.path)
      const id = this.pending.newId()
      const after = { id, geometry: shape, ...(style && { style }), values }
      this.pending.add([{ layer, id, before: null, after }])
    } catch (error) {
      giveBack()
      throw error
    } finally {
      this.#taken.delete(drawing)
      this.#showTaken()
    }
  }

  /** The edited object is now the one that was written. */
  #follow(stored: Change[]): void {
    const subject = this.#subject
    const change = stored.find(
      ({ layer, id }) => id === subject?.feature.id && layer.ref === subject.layer.ref,
    )
    if (change) this.#subject = change.after && { layer: change.layer, feature: change.after }
  }

  /** Somebody else may have changed the edited object. */
  async #reload(dataset: DatasetRef): Promise<void> {
    const subject = this.#subject
    if (subject?.layer.ref.dataset !== dataset.dataset || subject.layer.ref.path !== dataset.path) return
    const [feature] = await this.session.data.features(dataset, [subject.feature.id]).catch(() => [])
    if (this.#subject === subject) this.edit(feature ? { ...subject, feature } : null)
  }
}

function isWorthWriting({ before, after }: Change): boolean {
  return before !== null || after?.geometry !== null
}

const editors = new WeakMap<Session, Editor>()

export function editorOf(session: Session): Editor {
  const editor = editors.get(session) ?? new Editor(session)
  editors.set(session, editor)
  return editor
}
