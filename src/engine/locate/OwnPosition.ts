import { appState } from '@/platform/appState'
import { type Fix, isPositionAllowed, type PositionError, position as receiver } from '@/platform/position'
import type { CoordinateSystem, Position } from '../geometry/types'
import type { Session } from '../session'
import { ownPosition, positionMark } from '../view/positionMark'
import { steadyWatch } from './steadyWatch'

/**
 * Shows on the map where the device is. The receiver runs only while somebody can see that, and nobody is asked for a
 * permission: without one the mark comes with the first position that the user wants.
 */
export class OwnPosition {
  readonly #session: Session
  readonly #onMap: (position: Position) => Position
  #fix: Fix | null = null
  #isOld = false
  #isSeen = false
  /** Somebody is led along a way: the map shows where on it, and goes along with that. */
  #isGuided = false
  #isCollecting = false
  #endWatch: (() => void) | null = null
  #leave = () => {}

  /** `onMap` gives the place on the open map of a longitude and latitude. */
  constructor(session: Session, onMap: (position: Position) => Position) {
    this.#session = session
    this.#onMap = onMap
    let drawnFor: CoordinateSystem | undefined
    session.onDocument((document) => {
      if (document?.crs === drawnFor) return
      drawnFor = document?.crs
      this.#draw()
    })
    session.events.on('viewReplaced', () => this.#draw())
    session.events.on('mapReplaced', () => session.view?.follow(null))
    session.events.on('guided', (isGuided) => {
      this.#isGuided = isGuided
      this.#draw()
    })
    session.events.on('collecting', (isCollecting) => {
      this.#isCollecting = isCollecting
      this.#draw()
    })
  }

  /** The map has come to the front, or left it. */
  show(isInFront: boolean): void {
    this.#leave()
    this.#leave = () => {}
    if (!isInFront) return
    const look = () => {
      this.#isSeen = appState.isActive()
      if (!this.#isSeen) this.#rest()
      else if (!this.#endWatch) void isPositionAllowed().then((isAllowed) => isAllowed && this.#watch())
    }
    const unwatch = appState.onChange(look)
    // Permissions are given and withdrawn elsewhere.
    const timer = setInterval(look, 5000)
    this.#leave = () => {
      unwatch()
      clearInterval(timer)
      this.#isSeen = false
      this.#rest()
    }
    look()
  }

  /** Somebody wanted this position: from now on the receiver may be listened to. */
  found(fix: Fix): void {
    this.#mark(fix)
    this.#watch()
  }

  #watch(): void {
    if (!this.#isSeen || this.#endWatch) return
    const hear = (fix: Fix) => {
      this.#mark(fix)
      if (this.#place && !this.#isGuided) this.#session.view?.follow(this.#place)
    }
    const miss = ({ code }: PositionError) => {
      if (code === 'denied') this.#rest()
      else this.#age()
    }
    this.#endWatch = steadyWatch(receiver, hear, miss)
  }

  #rest(): void {
    if (!this.#endWatch) return
    this.#endWatch()
    this.#endWatch = null
    this.#age()
  }

  #mark(fix: Fix): void {
    this.#fix = fix
    this.#isOld = false
    this.#draw()
  }

  /** Nobody knows whether the device is still there. */
  #age(): void {
    this.#isOld = true
    this.#draw()
  }

  /** Nobody is anywhere on a plan that lies nowhere on the earth, or too far from what its projection is for. */
  get #place(): Position | null {
    if (!this.#fix || !this.#session.document?.crs.definition) return null
    const place = this.#onMap([this.#fix.longitude, this.#fix.latitude])
    return place.every(Number.isFinite) ? place : null
  }

  #draw(): void {
    if (!this.#fix) return
    const look = { isOld: this.#isOld, isRing: this.#isCollecting }
    const mark = this.#place && !this.#isGuided ? positionMark(this.#fix, this.#onMap, look) : []
    this.#session.view?.setOverlay(ownPosition, mark)
  }
}
