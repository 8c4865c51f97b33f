import { appState } from '@/platform/appState'
import type { Fix, Position as Receiver } from '@/platform/position'
import { isRough } from '../../collect/judgePosition'
import type { Position } from '../../geometry/types'
import { steadyWatch } from '../../locate/steadyWatch'
import type { Session } from '../../session'
import { documentOf, onMap } from '../../session/place'
import type { FindAnew, FoundWays } from '../types'
import { arrow } from './arrow'
import { type Course, courseOf, type Progress, progressAt } from './course'
import { type Followed, follow, setOff } from './follow'

export interface GuideDevices {
  position: Receiver
  /** Keeps the screen on until the answer is called. */
  keepScreenOn(): () => void
  findAnew: FindAnew
  /** Somebody has come to this floor of the building. */
  showFloor(floor: string): unknown
}

/** Why nobody knows how to go on: no position, none allowed, too rough a one, or one beside the way. */
export type GuidanceTrouble = 'silent' | 'denied' | 'rough' | 'astray'

/** What somebody who is guided must know now. */
export interface GuidanceReport extends Omit<Progress, 'position' | 'along'> {
  isIndoor: boolean
  /** It is time to do what comes next. */
  isNear: boolean
  trouble?: GuidanceTrouble
}

export interface GuideListeners {
  /** Null: the guidance is over, whatever ended it. */
  report?(report: GuidanceReport | null): void
  arrived?(): void
  stopped?(): void
}

/** Metres a second of a simulated trip, and before a turn: from there on it is near. */
const pace = { indoor: 3, outdoor: 15 }
const close = { indoor: 8, outdoor: 30 }
/** Seconds that somebody needs to hear what to do, and to do it. */
const notice = 6
/** Milliseconds between two steps of a simulated trip. */
const beat = 100
/** After so long, in ms, a device that moves should have said something. */
const silence = 5000
/** Another way is looked for once in so many ms. */
const pause = 15_000
/** Nobody finds a turn on a map that shows more than 1 in so many. */
const farthest = { indoor: 1000, outdoor: 5000 }

interface Trip {
  kind: keyof FoundWays
  course: Course
  followed: Followed
  speed: number
  trouble?: GuidanceTrouble
  floor?: string
  end(): void
}

/** Leads somebody along the way that was found last. */
export class Guide {
  readonly listeners: GuideListeners = {}
  /** So many times faster than usual a simulated trip goes. */
  haste = 1
  readonly #session: Session
  readonly #found: FoundWays
  readonly #devices: GuideDevices
  #trip: Trip | null = null

  constructor(session: Session, found: FoundWays, devices: GuideDevices) {
    this.#session = session
    this.#found = found
    this.#devices = devices
    session.events.on('mapReplaced', () => this.stop())
  }

  get kind(): keyof FoundWays | undefined {
    return this.#trip?.kind
  }

  start(kind: keyof FoundWays, isSimulated: boolean): void {
    const way = this.#found[kind]
    if (!way) throw new Error('No way was found to be guided along')
    this.#end()
    const trip: Trip = { kind, course: courseOf(way), followed: setOff, speed: 0, end: () => {} }
    this.#trip = trip
    const release = this.#devices.keepScreenOn()
    const rest = isSimulated ? this.#simulate(trip) : this.#listen(trip)
    trip.end = () => {
      rest()
      release()
    }
    this.#session.events.emit('guided', true)
    const { view } = this.#session
    if (view && view.scale() > farthest[kind]) view.moveTo({ scale: farthest[kind] / 2 })
    this.#tell(trip, true)
  }

  /** Somebody has had enough of it. Without a guidance nothing happens. */
  stop(): void {
    if (this.#end()) this.listeners.stopped?.()
  }

  /** The map goes along again, for whoever has moved it elsewhere. */
  comeBack(): void {
    if (this.#trip) this.#tell(this.#trip, true)
  }

  #simulate(trip: Trip): () => void {
    trip.speed = pace[trip.kind] * this.haste
    const timer = setInterval(() => {
      // Nobody sees it: it waits.
      if (!appState.isActive()) return
      const at = Math.min(trip.course.length, trip.followed.at + (trip.speed * beat) / 1000)
      trip.followed = { ...trip.followed, at }
      if (at === trip.course.length) this.#arrive()
      else this.#tell(trip)
    }, beat)
    return () => clearInterval(timer)
  }

  #listen(trip: Trip): () => void {
    let askedAt = Number.NEGATIVE_INFINITY
    let heardAt = Date.now()
    const hear = (fix: Fix) => {
      const { longitude, latitude, accuracy, speed = 0 } = fix
      const time = Date.now()
      heardAt = time
      trip.speed = speed
      trip.followed = follow(trip.course, trip.followed, { place: [longitude, latitude], accuracy, time })
      const { state } = trip.followed
      if (state === 'arrived') return this.#arrive()
      trip.trouble = isRough(fix) ? 'rough' : state === 'astray' ? 'astray' : undefined
      this.#tell(trip)
      if (trip.trouble !== 'astray' || time - askedAt < pause) return
      askedAt = time
      void this.#findAnew(trip, [longitude, latitude])
    }
    const miss = ({ code }: { code: string }) => {
      trip.trouble = code === 'denied' ? 'denied' : 'silent'
      this.#tell(trip)
    }
    const endWatch = steadyWatch(this.#devices.position, hear, miss, silence)
    // Behind a locked screen nothing is heard, and who looks at it again may be anywhere.
    const endLook = appState.onChange((isActive) => {
      if (isActive && Date.now() - heardAt > silence) miss({ code: 'timeout' })
    })
    return () => {
      endWatch()
      endLook()
    }
  }

  async #findAnew(trip: Trip, from: Position): Promise<void> {
    try {
      const way = await this.#devices.findAnew(trip.kind, from)
      if (!way || this.#trip !== trip) return
      Object.assign(trip, { course: courseOf(way), followed: setOff, trouble: undefined })
      this.#tell(trip, true)
    } catch (error) {
      console.warn(`No other way was found: ${error}`)
    }
  }

  #arrive(): void {
    this.#end()
    this.listeners.arrived?.()
  }

  #end(): boolean {
    const trip = this.#trip
    if (!trip) return false
    this.#trip = null
    trip.end()
    this.#session.view?.setOverlay('guided', [])
    this.#session.view?.follow(null)
    this.#session.events.emit('guided', false)
    this.listeners.report?.(null)
    return true
  }

  #tell(trip: Trip, anew = false): void {
    const { kind, course, followed, speed, trouble } = trip
    const { position, along, ...next } = progressAt(course, followed.at)
    if (next.floor && next.floor !== trip.floor) this.#devices.showFloor(next.floor)
    trip.floor = next.floor
    const isNear = next.toTurn <= Math.max(close[kind], notice * speed)
    this.#draw(position, along, anew)
    this.listeners.report?.({ ...next, isIndoor: kind === 'indoor', isNear, trouble })
  }

  #draw(position: Position, along: [Position, Position], anew: boolean): void {
    const { view } = this.#session
    if (!view) return
    const [place, from, to] = onMap(documentOf(this.#session), [position, ...along])
    view.setOverlay('guided', [arrow(place, [from, to])])
    view.follow(place, anew)
  }
}
