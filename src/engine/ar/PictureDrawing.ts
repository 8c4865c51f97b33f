import type { Vector3 } from 'three'
import type { Position } from '../geometry/types'
import type { ArStage } from './ArStage'
import { fixAnew } from './fixAnew'
import { type Figure, inkPicture } from './inkPicture'
import { areaOf, lengthOf, middleOf } from './measures'
import { middleOfRoom, tapsIn } from './tapsIn'
import type { ArSession } from './types'

type Line = readonly Vector3[]

/** What taps make: a height is a foot and a top. */
export type Drawn = Figure['shape'] | 'height'

interface Listeners {
  /** Points were set, taken back or cleared. */
  onChange?(): void
  /** Metres from the foot to where the device points, or to the top that was tapped. */
  onHeight?(metres: number): void
  /** Nothing was found under the finger. */
  onMiss?(): void
  /** The session has gone, and with it the picture; what was drawn is still here. */
  onEnd?(): void
}

/** Points, lines, areas and heights that fingers draw into the camera's picture, with their sizes beside them. */
export class PictureDrawing {
  readonly #stage: ArStage
  readonly #listeners: Listeners
  readonly #stopFollowing: () => void
  #leave = () => {}
  #show: (figures: readonly Figure[]) => void = () => {}
  #drawn: Drawn = 'line'
  /** The last one is being drawn. */
  #figures: readonly Line[] = [[]]
  #past: (readonly Line[])[] = []
  #places: readonly Position[] = []
  #datum: { lon: number; lat: number; heading?: number } | undefined
  #mark: Figure['mark'] = 'dot'
  /** Without it, fingers draw nothing. */
  isOn = true

  constructor(stage: ArStage, listeners: Listeners = {}) {
    this.#stage = stage
    this.#listeners = listeners
    this.#stopFollowing = stage.follow((session) => this.#enter(session))
  }

  #enter(session: ArSession | null): void {
    this.#leave()
    this.#leave = () => {}
    if (!session) {
      this.#listeners.onEnd?.()
      return
    }
    this.reset()
    if (this.#datum) session.fix(this.#datum)
    const ink = inkPicture(session)
    const stopTaps = tapsIn(session, (x, y) => void this.add(x, y))
    const stopFrames = session.onFrame(() => this.#followTop())
    this.#show = ink.show
    this.#leave = () => {
      stopFrames()
      stopTaps()
      ink.end()
      this.#show = () => {}
    }
    this.#redraw()
  }

  set drawn(drawn: Drawn) {
    this.#drawn = drawn
    if (drawn === 'height') this.reset()
    this.#redraw()
  }

  set mark(mark: Figure['mark']) {
    this.#mark = mark
    this.#redraw()
  }

  /** The figure that is being drawn. */
  get spots(): Line {
    return this.#figures.at(-1)!
  }

  get isPlaced(): boolean {
    return this.#datum !== undefined
  }

  /** Longitudes and latitudes of what is being drawn. They outlive the session. */
  get places(): readonly Position[] {
    return this.#places
  }

  /** The device is there. What was drawn stays where it is in the room. */
  fix(datum: { lon: number; lat: number; heading?: number }): void {
    this.#datum = datum
    const session = this.#stage.session
    if (!session) return
    const spots = fixAnew(session, datum, this.#figures.flat())
    this.#figures = this.#figures.map((line) => spots.splice(0, line.length))
    this.#past = []
    if (this.spots.length > 0) this.#told()
  }

  /** Sets a point under a finger, or where the middle of the picture points. */
  async add(x?: number, y?: number): Promise<void> {
    const session = this.#stage.session
    if (!session || !this.isOn) return
    const [left, top] = x === undefined || y === undefined ? middleOfRoom(session.room) : [x, y]
    const [foot, end] = this.spots
    if (this.#drawn === 'height' && foot && !end) return this.#setTop(session.heightAt(left, top, foot))
    const spot = await session.pointAt(left, top)
    if (!spot) return this.#listeners.onMiss?.()
    const isNext = this.#drawn === 'height' && end
    this.#change(isNext ? [[spot]] : [...this.#figures.slice(0, -1), [...this.spots, spot]])
  }

  #setTop(metres: number | undefined): void {
    const [foot] = this.spots
    if (!foot || metres === undefined) return
    this.#change([[foot, raised(foot, metres)]])
    this.#listeners.onHeight?.(metres)
  }

  /** Until its top is tapped, a height reaches to where the device points. */
  #followTop(): void {
    const session = this.#stage.session
    const [foot, end] = this.spots
    if (this.#drawn !== 'height' || !session || !foot || end) return
    const metres = session.heightAt(...middleOfRoom(session.room), foot)
    if (metres === undefined) return
    this.#show([figureOf('height', [foot, raised(foot, metres)])])
    this.#listeners.onHeight?.(metres)
  }

  /** The next figure begins where this one ends. */
  goOn(): void {
    const last = this.spots.at(-1)
    if (this.spots.length > 1 && last) this.#change([...this.#figures, [last]])
  }

  undo(): void {
    const before = this.#past.pop()
    if (!before) return
    this.#figures = before
    this.#told()
  }

  clear(): void {
    if (this.spots.length > 0) this.#change([[]])
  }

  /** What was drawn is stored or given up: nothing brings it back. */
  reset(): void {
    this.#figures = [[]]
    this.#past = []
    this.#places = []
    this.#redraw()
  }

  end(): void {
    this.#stopFollowing()
    this.#leave()
  }

  #change(next: readonly Line[]): void {
    this.#past.push(this.#figures)
    this.#figures = next
    this.#told()
  }

  #told(): void {
    const session = this.#stage.session
    if (session)
      this.#places = this.spots.map((spot) => {
        const { lon, lat } = session.toMap(spot)
        return [lon, lat]
      })
    this.#redraw()
    this.#listeners.onChange?.()
  }

  #redraw(): void {
    this.#show(this.#figures.map((line) => ({ ...figureOf(this.#drawn, line), mark: this.#mark })))
  }
}

const raised = (foot: Vector3, metres: number) => foot.clone().setY(foot.y + metres)

/** A figure with the lengths of its sides, and its area where it has one. */
function figureOf(drawn: Drawn, spots: Line): Figure {
  if (drawn === 'points') return { shape: 'points', spots }
  const isArea = drawn === 'area' && spots.length > 2
  const sides = spots.slice(1).map((spot, place) => [spots[place]!, spot])
  if (isArea) sides.push([spots.at(-1)!, spots[0]!])
  const sizes = sides.map((side) => ({ at: middleOf(side), text: `${lengthOf(side).toFixed(2)} m` }))
  const total = isArea
    ? { at: middleOf(spots), text: `${areaOf(spots).toFixed(2)} m²`, isTotal: true }
    : { at: spots.at(-1)!, text: `${lengthOf(spots).toFixed(2)} m`, isTotal: true }
  const texts = isArea || (drawn === 'line' && spots.length > 2) ? [...sizes, total] : sizes
  return { shape: isArea ? 'area' : 'line', spots, texts }
}
