import { type Fix, PositionError, type Position as Receiver } from '@/platform/position'
import { createQueue } from '@/platform/queue'
import type { CollectorMode } from '../codes/OVCollectorType'
import { DataError } from '../data/DataError'
import { takesValue } from '../data/fieldValue'
import type { Value } from '../data/types'
import { allLayers, type PlacedLayer, withoutLayers } from '../document/layerTree'
import type { MapDocument } from '../document/types'
import { type DrawnStep, drawnGeometry, drawnObjects, movedStep } from '../edit/drawing'
import { type DrawTool, drawTool } from '../edit/drawTool'
import { type EditLayer, editLayer, fromEarth, refuseNew, showLayer, toEarth } from '../edit/EditLayer'
import { type Editor, editorOf, type Tool } from '../edit/Editor'
import { drawnLook, lookBy } from '../edit/looks'
import { isCrossed, soundShape } from '../edit/soundShape'
import { worldWidth } from '../geometry/aroundEarth'
import { separation } from '../geometry/nearest'
import type { Session } from '../session'
import { type DatasetMove, isMoved } from '../session/lastingRef'
import { shownLayer } from '../workspace/shownLayer'
import { type CollectionTarget, collectionLayer } from './collectionTarget'
import { datasetAgain } from './datasetAgain'
import { Journal, type JournalFiles, type JournalHead, readJournal } from './Journal'
import { type Heard, isGap, isReachable, isRough } from './judgePosition'
import { type Mode, modes } from './modes'
import type { PositionReport } from './PositionReport'
import { Tracks, type UnfinishedTrack } from './Tracks'

/** What the device gives to a collection. */
export interface CollectorDevices {
  position: Pick<Receiver, 'current'>
  files: JournalFiles
}

/** How long, in ms, one question for the position is waited for. */
const positionTimeLimit = 30_000

const notSafe = (error: unknown) => console.error('A track is not safe', error)

interface Collection {
  mode: Mode
  layer: EditLayer
  drawing: DrawTool
  journal: Journal
  /** Nobody collects now; the next position or start goes on. */
  resting: boolean
  /** The device's latest answer, when it was none that could be taken. */
  trouble?: PositionError
  /** One position that is not taken: too rough, or so far away that the next one must confirm it. */
  withheld?: Heard
  /** What it has fingers do. */
  tool?: Tool
}

/**
 * Collects one object after another into a layer. Whatever is collected stays on the device until it has been stored
 * or dropped, through other tools, other maps and the end of the page.
 */
export class Collector {
  readonly #session: Session
  readonly #editor: Editor
  readonly #devices: CollectorDevices
  #layer = ''
  #given: Pick<CollectionTarget, 'purpose' | 'values' | 'isLent'> = {}
  #values: Record<string, Value> = {}
  #style = ''
  /** Layers that the open map got for what was to be collected. */
  readonly #made = new Set<string>()
  /** Layers that it shows only while somebody collects into them. */
  readonly #lent = new Set<string>()
  #current: Collection | null = null
  #locating: Promise<boolean> | null = null
  /** When the device was asked for that position, in ms since 1970. */
  #askedAt = 0
  readonly #tracks: Tracks
  readonly #storing = createQueue()
  readonly #following = createQueue()
  #recorded: Promise<void> = Promise.resolve()

  constructor(session: Session, devices: CollectorDevices) {
    this.#session = session
    this.#editor = editorOf(session)
    this.#devices = devices
    this.#tracks = new Tracks(session, devices.files, (file) => file === this.#current?.journal.file)
    session.events.on('mapReplaced', () => {
      this.#leave()
      this.#layer = ''
      this.#made.clear()
      this.#lent.clear()
    })
    session.events.on('datasetMoved', ({ from, to, until }) =>
      until(this.#following(() => this.#follow({ from, to }))),
    )
  }

  get style(): string {
    return this.#style
  }

  /** How the object looks while it is collected. */
  setStyle(text: string): void {
    this.#style = text
  }

  async setTarget(target: CollectionTarget): Promise<PlacedLayer> {
    const { purpose, values, isLent } = target
    const before = allLayers(this.#session.document?.layers ?? [])
    const placed = await collectionLayer(this.#session, target)
    if (!before.some(({ path }) => path === placed.path)) this.#made.add(placed.path)
    this.#layer = placed.path
    if (isLent) this.#lent.add(placed.path)
    this.#given = { purpose, values, isLent: this.#lent.has(placed.path) || undefined }
    this.#values = {}
    return placed
  }

  /** What each object gets into its fields. Answers the names of fields that don't take their value. */
  async setValues(values: Record<string, Value>): Promise<string[]> {
    const { ref } = await editLayer(this.#session, this.#layer)
    const fields = await this.#session.data.fields(ref)
    const refused = Object.entries(values).filter(
      ([name, value]) => !fields.some((field) => field.name === name && takesValue(field, value)),
    )
    const names = refused.map(([name]) => name)
    this.#values = Object.fromEntries(Object.entries(values).filter(([name]) => !names.includes(name)))
    return names
  }

  /** Begins the next object, or goes on with what was collected in this way for the same layer. */
  async start(code: number): Promise<void> {
    const current = this.#current
    const mode: Mode | undefined = modes[code as CollectorMode]
    if (!mode) return this.#leave()
    const isSameWay =
      current?.mode === mode ||
      (current?.mode.by === 'position' && mode.by === 'position' && current.mode.kind === mode.kind)
    const choice = { mode: code as CollectorMode, ...this.#given }
    if (current && isSameWay && current.layer.path === this.#layer) {
      const takesFingers = current.resting && mode.by !== 'position'
      current.mode = mode
      current.resting = false
      if (takesFingers) this.#takeFingers(current)
      await current.journal.goOnWith(choice)
      return
    }
    this.#leave()
    if (!this.#layer) throw new Error('Nobody said where the collected objects go')
    const layer = await editLayer(this.#session, this.#layer)
    refuseNew(this.#session, layer)
    const head: JournalHead = { ...choice, ...layer.ref, alias: layer.layer.alias, begun: Date.now() }
    if (!layer.earthSystem()) head.isUnplaced = true
    this.#begin(mode, layer, new Journal(this.#devices.files, this.#tracks.newFile(head), head))
  }

  /** What is being collected goes where the next object would go. */
  async carryOver(): Promise<void> {
    const current = this.#current
    if (!current || current.layer.path === this.#layer) return
    const layer = await editLayer(this.#session, this.#layer)
    refuseNew(this.#session, layer)
    current.layer = layer
    const { values, isLent } = this.#given
    await current.journal.goOnWith({ ...layer.ref, alias: layer.layer.alias, values, isLent })
  }

  /** Nobody collects now. What was collected can still go on, be stored or be dropped. */
  stop(): void {
    this.#locating = null
    const current = this.#current
    if (!current) return
    current.resting = true
    if (current.mode.by !== 'position') this.#takeFingers(current)
  }

  /** Takes the device's position. Calls that come while it is awaited get the same one. */
  addPosition(): Promise<boolean> {
    const layer = this.#current?.layer
    if (layer && !layer.earthSystem()) {
      const text = `Nobody knows where on the earth "${layer.layer.caption}" lies`
      return Promise.reject(new DataError('Unplaced', text))
    }
    const now = Date.now()
    // Browsers may forget to answer a page that was put away.
    if (this.#locating && now - this.#askedAt < positionTimeLimit) return this.#locating
    this.#askedAt = now
    const locating = this.#devices.position.current().then(
      (fix) => {
        // Meanwhile the object may have been stored or dropped: the next one doesn't begin where nobody asked.
        if (this.#locating !== locating) return false
        // The walk goes on, however long the files take.
        this.#locating = null
        return this.#hear(fix)
      },
      (error: PositionError) => {
        if (this.#current) this.#current.trouble = error
        throw error
      },
    )
    this.#locating = locating
    const over = () => {
      if (this.#locating === locating) this.#locating = null
    }
    locating.then(over, over)
    return locating
  }

  /** Takes the position after all that was too rough to be taken unasked. */
  async addWithheld(): Promise<boolean> {
    const current = this.#current
    if (!current?.withheld) return false
    await this.#add(current, current.withheld)
    return true
  }

  report(): PositionReport {
    const steps = this.#current?.drawing.steps.done ?? []
    const { trouble } = this.#current ?? {}
    return {
      count: steps.length,
      gaps: steps.filter(({ gap }) => gap).length,
      last: steps.at(-1)?.heard,
      trouble: trouble?.code,
      accuracy: trouble?.accuracy,
      behindSince: this.#current?.journal.behindSince,
    }
  }

  /** How many objects the layer has by now. */
  async countStored(): Promise<number> {
    const { ref } = await editLayer(this.#session, this.#layer)
    return (await this.#session.data.dataset(ref)).count
  }

  async undo(): Promise<boolean> {
    return (await this.#current?.drawing.steps.undo()) ?? false
  }
  async redo(): Promise<boolean> {
    return (await this.#current?.drawing.steps.redo()) ?? false
  }

  /** Stores what was collected: one object, or a point for each position. Nothing is let go of before it is written. */
  submit(): Promise<boolean> {
    // A second tap on the button waits, and finds nothing left.
    return this.#storing(() => this.#store())
  }

  async #store(): Promise<boolean> {
    const current = this.#current
    if (!current) return false
    const { steps } = current.drawing
    const { done } = steps
    const drawn = drawnObjects(current.mode.kind, done)
    if (drawn.length === 0) return false
    const layer = await editLayer(this.#session, current.layer.path)
    const sound = await Promise.all(
      drawn.map((shape) => soundShape(layer.fromMap(shape), worldWidth(layer.crs))),
    )
    const shapes = sound.filter((shape) => shape !== null)
    if (shapes.length === 0) return false
    await current.journal.storing(shapes)
    const values = { ...current.journal.head.values, ...this.#values }
    await this.#editor.addAll(
      layer.path,
      shapes.map((geometry) => ({ geometry, values })),
    )
    this.#locating = null
    const since = steps.done.slice(done.length)
    steps.clear()
    await current.journal.remove()
    for (const step of since) steps.add(step)
    return true
  }

  /** Whether a region is being collected whose edge crosses itself. */
  async isCrossed(): Promise<boolean> {
    const current = this.#current
    const drawn = current && drawnGeometry(current.mode.kind, current.drawing.steps.done)
    return drawn ? isCrossed(drawn) : false
  }

  /** Drops what was collected and not stored. */
  async cancel(): Promise<void> {
    this.#locating = null
    const current = this.#current
    current?.drawing.steps.clear()
    await current?.journal.remove()
  }

  /** Takes layers off the map that it got only for a while, or for objects which then never came. Answers their paths. */
  async dropSpareLayers(): Promise<string[]> {
    return [...this.giveBackLayers(), ...(await this.#dropEmptyLayers())]
  }

  /** Takes layers off the map that it showed only for what was collected. Answers their paths. */
  giveBackLayers(): string[] {
    const paths = [...this.#lent]
    this.#lent.clear()
    this.#takeOff(paths)
    return paths
  }

  async #dropEmptyLayers(): Promise<string[]> {
    if (this.#made.size === 0) return []
    const { data } = this.#session
    const tracks = await this.unfinished()
    const current = this.#current
    const isAwaited = ({ path, ref }: EditLayer) =>
      (current?.layer.path === path && current.drawing.steps.count > 0) ||
      tracks.some((track) => track.path === ref.path && track.dataset === ref.dataset)
    const empty: string[] = []
    for (const { path } of allLayers(this.#map.layers).filter((each) => this.#made.has(each.path))) {
      const layer = await editLayer(this.#session, path)
      if (!isAwaited(layer) && (await data.dataset(layer.ref)).count === 0) empty.push(path)
    }
    for (const path of empty) this.#made.delete(path)
    this.#takeOff(empty)
    return empty
  }

  #takeOff(paths: readonly string[]): void {
    if (paths.length === 0) return
    if (this.#current && paths.includes(this.#current.layer.path)) this.#leave()
    this.#session.change((document) => withoutLayers(document, paths), { silent: true })
  }

  /** Collections that a dead page or a closed tool left behind, the newest first. */
  async unfinished(): Promise<UnfinishedTrack[]> {
    await this.#following(() => this.#recorded)
    return this.#tracks.unfinished()
  }

  /** Takes up an unfinished collection where it ended. Its dataset and its layer are there again when they have gone. */
  async resume(id: string): Promise<PlacedLayer> {
    const { files } = this.#devices
    const track = readJournal(await files.readText(id))
    if (!track) throw new Error('This track can no longer be read')
    const { head } = track
    const { purpose, values, isLent } = head
    await datasetAgain(this.#session, head)
    const before = allLayers(this.#session.document?.layers ?? [])
    const placed = await shownLayer(this.#session, head, { silent: isLent })
    if (isLent && !before.some(({ path }) => path === placed.path)) this.#lent.add(placed.path)
    this.#leave()
    this.#layer = placed.path
    this.#given = { purpose, values, isLent }
    this.#values = {}
    const layer = await editLayer(this.#session, placed.path)
    refuseNew(this.#session, layer)
    const way = head.isUnplaced ? layer.fromData : fromEarth(layer)
    const steps = track.steps.map((step) => movedStep(step, way))
    const current = this.#begin(modes[head.mode], layer, new Journal(files, id, head, steps))
    current.drawing.resume(steps)
    return placed
  }

  /** What is collected for a dataset follows it to its new name and place. */
  async #follow(move: DatasetMove): Promise<void> {
    const journal = this.#current?.journal
    if (journal && isMoved(move, journal.head)) await journal.goOnWith(move.to)
    await this.#recorded
    await this.#tracks.follow(move)
  }

  discard(id: string): Promise<void> {
    return this.#devices.files.remove(id)
  }

  /** Takes a position that is good enough. One that somebody asked for, and that isn't, is left to them. */
  async #hear({ longitude, latitude, accuracy }: Fix): Promise<boolean> {
    const current = this.#current
    if (!current) throw new Error('No collection has begun')
    const next: Heard = { place: [longitude, latitude], accuracy, time: Date.now() }
    const { withheld } = current
    if (isRough(next)) {
      const error = new PositionError('inexact', 'The position is too rough', accuracy)
      Object.assign(current, { trouble: error, withheld: next })
      if (current.mode.isTrack) return false
      throw error
    }
    const last = current.mode.isTrack && this.#last(current)
    // A page that comes back makes up for all the ticks that it has missed.
    if (last && next.time - last.time < 1000 && separation(last.place, next.place) < 1e-9) return true
    if (!last || isReachable(last, next)) {
      await this.#add(current, next, last && isGap(last, next, last.rhythm) ? 'gap' : undefined)
      return true
    }
    if (!withheld || isRough(withheld) || !isReachable(withheld, next)) {
      // One position elsewhere is a fault of the receiver; where the second one is, too, the device has got there.
      Object.assign(current, { withheld: next })
      return false
    }
    await Promise.all([this.#add(current, withheld, 'jump'), this.#add(current, next)])
    return true
  }

  /** The last position that was taken, and how long, in ms, it came after the one before. */
  #last({ drawing, layer }: Collection): (Heard & { rhythm?: number }) | undefined {
    const { done } = drawing.steps
    const [before, last] = [done.at(-2), done.at(-1)]
    if (!last) return undefined
    const way = toEarth(layer)
    const { time, accuracy } = last.heard ?? { time: 0, accuracy: 0 }
    const rhythm = before?.heard && time - before.heard.time
    return { place: movedStep(last, way).positions.at(-1)!, time, accuracy, rhythm }
  }

  async #add(current: Collection, { place, time, accuracy }: Heard, after?: 'gap' | 'jump'): Promise<void> {
    current.resting = false
    current.trouble = undefined
    current.withheld = undefined
    const step: DrawnStep = { positions: [place], heard: { time, accuracy } }
    if (after) step.gap = true
    // The border of a region is closed all the same; a line ends where the way is unknown.
    if (after === 'jump' || (after && current.mode.kind === 'line')) step.apart = true
    current.drawing.steps.add(movedStep(step, fromEarth(current.layer)))
    await this.#record(current)
  }

  get #map(): MapDocument {
    if (!this.#session.document) throw new Error('No map is open')
    return this.#session.document
  }

  #begin(mode: Mode, layer: EditLayer, journal: Journal): Collection {
    showLayer(this.#session, layer.path)
    const drawing = drawTool(this.#editor, mode.kind, mode.by !== 'tap', {
      overlay: 'collection',
      look: () => lookBy(drawnLook, this.#style),
      onChange: () => {
        if (this.#current?.drawing !== drawing) return
        this.#recorded = this.#record(this.#current).catch(notSafe)
      },
    })
    const current = { mode, layer, drawing, journal, resting: false }
    this.#current = current
    this.#takeFingers(current)
    this.#session.events.emit('collecting', true)
    return current
  }

  #takeFingers(current: Collection): void {
    const isByHand = current.mode.by !== 'position'
    const tool: Tool = {
      ...(isByHand && !current.resting && current.drawing),
      // Other tools may be used during a walk; it ends for them only when it rests.
      end: () => {
        const isOver = isByHand || current.resting
        if (this.#current === current && current.tool === tool && isOver) this.#leave()
      },
    }
    current.tool = tool
    this.#editor.use(tool)
  }

  /** Takes the collection off the map. It can be taken up again. */
  #leave(): void {
    const current = this.#current
    if (!current) return
    this.#current = null
    current.drawing.end()
    this.#session.events.emit('collecting', false)
  }

  #record({ drawing, journal, layer }: Collection): Promise<void> {
    const way = journal.head.isUnplaced ? layer.toData : toEarth(layer)
    return journal.record(drawing.steps.done, (step) => movedStep(step, way))
  }
}
