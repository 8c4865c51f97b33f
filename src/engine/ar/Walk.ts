import type { Vector3 } from 'three'
import type { Position } from '../geometry/types'
import type { ArStage } from './ArStage'
import { fixAnew } from './fixAnew'
import { type Figure, inkPicture } from './inkPicture'
import { lengthOf } from './measures'
import { tapsIn } from './tapsIn'
import type { ArSession } from './types'

/** Metres that the device moves before the next position is taken. Without tracking, positions waver by more than a step. */
const stride = { tracked: 0.25, sensors: 2 }

interface Listeners {
  onLength(metres: number): void
  /** A position was taken. */
  onPlace(place: Position): void
  /** All of them lie elsewhere now. */
  onPlaces(places: readonly Position[]): void
  /** The session has gone; the way is still here. */
  onEnd(): void
}

/** Where a record lies on the map. */
interface Shown {
  shape: Figure['shape']
  places: readonly Position[]
}

/** The way that the device takes through the room, drawn onto the ground behind it. */
export class Walk {
  readonly #stage: ArStage
  readonly #listeners: Listeners
  readonly #stopFollowing: () => void
  #leave = () => {}
  #datum: { lon: number; lat: number; heading: number } | undefined
  #spots: Vector3[] = []
  #places: Position[] = []
  #length = 0
  #show: (figures: readonly Figure[]) => void = () => {}
  #tapped: Vector3 | undefined
  #isRecording = false
  #records: Shown[] = []
  /** Taps choose the point that is saved next; otherwise it is where the device stands. */
  takesTaps = false

  constructor(stage: ArStage, listeners: Listeners) {
    this.#stage = stage
    this.#listeners = listeners
    this.#stopFollowing = stage.follow((session) => this.#enter(session))
  }

  get isRecording(): boolean {
    return this.#isRecording
  }

  set isRecording(isOn: boolean) {
    const { session } = this.#stage
    // The last step counts, however short it is.
    if (session && this.#isRecording && !isOn) this.#step(session, 0.01)
    this.#isRecording = isOn
  }

  /** Longitudes and latitudes of the way; none while nobody has said where the device stands. */
  get places(): readonly Position[] {
    return this.#datum ? this.#places : []
  }

  /** Where somebody last said that the device stands. */
  get datum(): { lon: number; lat: number } | undefined {
    return this.#datum
  }

  /** The tapped point, or where the device stands. */
  get here(): Position | undefined {
    const { session } = this.#stage
    return session && this.#datum ? placeOf(session, this.#tapped ?? session.here()) : undefined
  }

  /** The device is there. The way stays where it is in the room. */
  fix(lon: number, lat: number): void {
    // Whoever confirms a place was asked to look south.
    this.#datum = { lon, lat, heading: 180 }
    const { session } = this.#stage
    if (!session) return
    this.#spots = fixAnew(session, this.#datum, this.#spots)
    this.#places = this.#spots.map((spot) => placeOf(session, spot))
    this.#tapped = undefined
    if (this.#places.length > 0) this.#listeners.onPlaces(this.#places)
    this.#redraw()
  }

  clear(): void {
    this.#spots = []
    this.#places = []
    this.#tapped = undefined
    this.#length = 0
    this.#listeners.onLength(0)
    this.#redraw()
  }

  /** Takes the shown records out of the picture. */
  clearRecords(): void {
    this.#records = []
    this.#redraw()
  }

  /** Shows a stored record at its place. */
  show(record: Shown): void {
    this.#records = [...this.#records, record]
    this.#redraw()
  }

  end(): void {
    this.#stopFollowing()
    this.#leave()
  }

  #enter(session: ArSession | null): void {
    this.#leave()
    this.#leave = () => {}
    if (!session) {
      this.#listeners.onEnd()
      return
    }
    if (this.#datum) session.fix(this.#datum)
    const ink = inkPicture(session)
    const stopSteps = session.onFrame(() => this.#step(session))
    const stopTaps = tapsIn(session, (x, y) => void this.#tap(session, x, y))
    this.#show = ink.show
    this.#leave = () => {
      stopSteps()
      stopTaps()
      ink.end()
      this.#show = () => {}
    }
    this.#redraw()
  }

  async #tap(session: ArSession, x: number, y: number): Promise<void> {
    if (!this.takesTaps) return
    this.#tapped = (await session.pointAt(x, y)) ?? this.#tapped
    this.#redraw()
  }

  #step(session: ArSession, least = stride[session.kind]): void {
    if (!this.#isRecording) return
    const spot = session.here().setY(0)
    const last = this.#spots.at(-1)
    if (last && last.distanceTo(spot) < least) return
    this.#spots.push(spot)
    const place = placeOf(session, spot)
    this.#places.push(place)
    if (this.#datum) this.#listeners.onPlace(place)
    if (last) this.#length += last.distanceTo(spot)
    this.#listeners.onLength(this.#length)
    this.#redraw()
  }

  #redraw(): void {
    const { session } = this.#stage
    if (!session) return
    const records = this.#records.map(({ shape, places }): Figure => {
      const spots = places.map(([lon, lat]) => session.fromMap(lon!, lat!))
      const texts = shape === 'line' ? [{ at: spots.at(-1)!, text: `${lengthOf(spots).toFixed(2)} m` }] : []
      return { shape, spots, texts, mark: shape === 'points' ? 'dot' : 'none' }
    })
    const way: Figure = { shape: 'line', spots: this.#spots, mark: 'none' }
    const tapped: Figure = { shape: 'points', spots: this.#tapped ? [this.#tapped] : [], mark: 'pin' }
    this.#show([...records, way, tapped])
  }
}

function placeOf(session: ArSession, spot: Vector3): Position {
  const { lon, lat } = session.toMap(spot)
  return [lon, lat]
}
