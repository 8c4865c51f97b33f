import { EventConst } from '../../codes/EventConst'
import type { MapDocument } from '../../document/types'
import { selectionOf } from '../../selection'
import type { Session } from '../../session'
import { flatLayers, seenAt } from '../../view/flatLayers'
import { paced } from '../../view/paced'
import type { OverlayItem } from '../../view/types'
import { middleOf } from '../track'
import { type Actor, actorsOf } from './actorsOf'
import { fromEarthWay } from './earthWay'
import { movingItem } from './movingItem'
import { endOf, objectOf, poses, startsOf } from './poses'
import { AnimationKind, type AnimationNode, type Pose } from './types'

/** Time and pictures, as a page has them. */
export interface Clock {
  /** In milliseconds. */
  now(): number
  /** Calls back for the next picture. */
  next(draw: () => void): void
}

export const pageClock: Clock = {
  now: () => performance.now(),
  next: (draw) => void requestAnimationFrame(draw),
}

/** What a play tells while it goes on. */
export interface PlayState {
  /** "off": every object stands where it is stored. */
  state: 'off' | 'playing' | 'paused' | 'over'
  second: number
  /** The last second as far as is known: whoever waits for a tap may wait longer. */
  length: number
  /** Nothing goes on before the map is tapped. */
  waits: boolean
  /** When each node starts, or would with a tap as soon as it can. */
  starts: readonly number[]
}

/** Two taps that come quicker are one, or zoom the map. */
const betweenTaps = 0.35

const overlay = 'animation'

const still: Pose = { shift: [0, 0], turn: 0, scale: 1, opacity: 1, grown: 1 }

/**
 * Plays an animation over the open map. Its objects are drawn above the map meanwhile, and not where they are stored;
 * whatever ends the play brings them back.
 */
export class Player {
  readonly #session: Session
  readonly #clock: Clock
  #nodes: readonly AnimationNode[] = []
  /** The nodes whose objects are there, in the map's system. */
  #parts: readonly AnimationNode[] = []
  #actors = new Map<string, Actor>()
  #crs: MapDocument['crs'] | undefined
  #state: PlayState['state'] = 'off'
  /** When the play would have begun had it never been paused. */
  #began = 0
  #second = 0
  #taps: number[] = []
  /** Counts what was asked for: what comes late is for nobody. */
  #turn = 0
  readonly #tell: () => void

  constructor(session: Session, clock: Clock) {
    this.#session = session
    this.#clock = clock
    this.#tell = paced(() => session.events.emit(EventConst.PLOT_ANIMATION, this.state), 80)
    session.events.on(EventConst.MAP_SINGLE_TAP, () => this.#tap())
    session.events.on('mapReplaced', () => this.use([]))
    session.events.on('viewReplaced', () => this.#state !== 'off' && this.#present())
    session.events.on('dataChanged', ({ path }) => {
      if ([...this.#actors.values()].some((actor) => actor.path === path)) void this.#recast()
    })
    session.onDocument((document) => {
      if (this.#state === 'off' || !document) return
      if (document.crs === this.#crs) this.#draw()
      else void this.#recast()
    })
  }

  get state(): PlayState {
    const starts = startsOf(this.#nodes, this.#taps)
    const expected = startsOf(this.#nodes, this.#taps, this.#second)
    const ahead = starts.filter((start, n) => this.#second < start + this.#nodes[n].durationTime)
    return {
      state: this.#state,
      second: this.#second,
      length: endOf(this.#nodes, expected),
      waits: this.#state === 'playing' && ahead.length > 0 && ahead.every((start) => start === Infinity),
      starts: expected,
    }
  }

  /** Takes these nodes in place of others, whose play ends. */
  use(nodes: readonly AnimationNode[]): void {
    this.reset()
    this.#nodes = nodes
  }

  /** Goes on after a pause, or where a tap is waited for: not everybody can touch the map. Else it begins anew. */
  async play(): Promise<void> {
    if (this.state.waits) this.#tap()
    if (this.#state === 'playing') return
    if (this.#state !== 'paused') {
      this.#second = 0
      this.#taps = []
    }
    const turn = ++this.#turn
    await this.#cast()
    if (turn !== this.#turn) return
    // What was selected would stay marked where it stood.
    selectionOf(this.#session).clear()
    this.#state = 'playing'
    this.#began = this.#clock.now() - 1000 * this.#second
    this.#present()
    this.#clock.next(() => this.#goOn(turn))
  }

  /** The picture stands still. */
  pause(): void {
    if (this.#state !== 'playing') return
    this.#turn++
    this.#state = 'paused'
    this.#tell()
  }

  /** Every object is again as it is stored. */
  reset(): void {
    const turn = ++this.#turn
    this.#second = 0
    this.#taps = []
    if (this.#state === 'off') return
    this.#state = 'off'
    this.#tell()
    const { view } = this.#session
    if (!view) return
    // The map draws them a moment later: until then they stand here as they do there.
    view.setOverlay(overlay, this.#items(new Map()), true)
    for (const [layer] of this.#layers()) view.hide(layer, [])
    void view.drawn().then(() => turn === this.#turn && view.setOverlay(overlay, []))
  }

  #tap(): void {
    if (this.#state !== 'playing') return
    const second = (this.#clock.now() - this.#began) / 1000
    if (second - (this.#taps.at(-1) ?? -1) > betweenTaps) this.#taps.push(second)
  }

  #goOn(turn: number): void {
    if (turn !== this.#turn) return
    const last = this.#second
    this.#second = (this.#clock.now() - this.#began) / 1000
    const starts = startsOf(this.#nodes, this.#taps)
    const end = endOf(this.#nodes, starts)
    const isMoving = starts.some(
      (start, n) => start <= this.#second && last <= start + this.#nodes[n].durationTime,
    )
    if (this.#second >= end && !starts.includes(Infinity)) {
      this.#second = end
      this.#state = 'over'
    }
    try {
      if (isMoving) this.#draw()
    } catch (error) {
      this.#giveUp(error)
    }
    this.#tell()
    if (this.#state === 'playing') this.#clock.next(() => this.#goOn(turn))
  }

  /** Finds the objects, where they lie now. */
  async #cast(): Promise<void> {
    const { document } = this.#session
    if (!document) throw new Error('No map is open')
    this.#actors = await actorsOf(this.#session, this.#nodes)
    this.#crs = document.crs
    this.#parts = this.#nodes.map((node) => {
      const actor = this.#actors.get(objectOf(node))
      if (node.animationType !== AnimationKind.WAY || !actor) return node
      return { ...node, wayPoints: [middleOf(actor.points), ...fromEarthWay(document, node.wayPoints)] }
    })
  }

  /** Objects or map have changed while they play. */
  async #recast(): Promise<void> {
    if (this.#state === 'off') return
    const turn = this.#turn
    const before = this.#layers()
    try {
      await this.#cast()
      if (turn !== this.#turn) return
      for (const [layer] of before) this.#session.view?.hide(layer, [])
      this.#present()
    } catch (error) {
      this.#giveUp(error)
    }
  }

  #giveUp(error: unknown): void {
    console.error("The animation can't go on", error)
    this.reset()
  }

  /** Puts the objects above the map, in place of those that are stored. */
  #present(): void {
    this.#draw()
    for (const [layer, ids] of this.#layers()) this.#session.view?.hide(layer, ids)
    this.#tell()
  }

  /** The objects that play, by the name of their layer. */
  #layers(): Map<string, number[]> {
    const layers = new Map<string, number[]>()
    for (const { layer, geoId } of this.#actors.values())
      layers.set(layer, [...(layers.get(layer) ?? []), geoId])
    return layers
  }

  #draw(): void {
    this.#session.view?.setOverlay(overlay, this.#items(poses(this.#parts, this.#second, this.#taps)), true)
  }

  /** Objects of layers that can't be seen now aren't seen here either. */
  #items(now: ReadonlyMap<string, Pose>): OverlayItem[] {
    const { document, view } = this.#session
    if (!document || !view) return []
    const scale = view.scale()
    const shown = new Map(
      flatLayers(document.layers)
        .filter((each) => seenAt(each, scale))
        .map(({ layer, opacity }) => [layer.name, opacity]),
    )
    return [...this.#actors].flatMap(([object, actor]) => {
      const pose = now.get(object) ?? still
      return movingItem(actor, { ...pose, opacity: pose.opacity * (shown.get(actor.layer) ?? 0) })
    })
  }
}
