import type { Session } from '../session'
import { type GivenItems, itemsIn } from './itemsIn'
import type { OverlayItem } from './types'

/** What tools show above the map for a while, in groups that come one by one and are cleared together. */
class Tracking {
  readonly #groups = new Map<string, GivenItems>()

  constructor(readonly session: Session) {
    session.events.on('mapReplaced', () => this.clear())
  }

  /** Where they lie on the map by now. */
  get(group: string): readonly OverlayItem[] {
    const given = this.#groups.get(group)
    return given ? itemsIn(this.session.document?.crs, given) : []
  }

  set(group: string, items: OverlayItem[]): void {
    this.#groups.set(group, { items, crs: this.session.document?.crs })
    this.session.view?.setOverlay(group, items)
  }

  add(group: string, ...items: OverlayItem[]): void {
    this.set(group, [...this.get(group), ...items])
  }

  clear(groups: Iterable<string> = [...this.#groups.keys()]): void {
    for (const group of groups) this.set(group, [])
  }
}

const known = new WeakMap<Session, Tracking>()

export function trackingOf(session: Session): Tracking {
  const tracking = known.get(session) ?? new Tracking(session)
  known.set(session, tracking)
  return tracking
}
