import { EventConst } from '../codes/EventConst'
import { isOnEarth } from '../geometry/localPlane'
import type { CoordinateSystem, Position } from '../geometry/types'
import type { Session } from '../session'
import { onMap } from '../session/place'
import { paced } from '../view/paced'
import type { Callout, OverlayItem } from '../view/types'

/** Told apart on any map, also in the sun. The first one is that of the device's own user. */
const colors = ['#1F5FD0', '#C2410C', '#15803D', '#7E22CE', '#BE123C', '#0E7490', '#854D0E', '#4D7C0F']

interface Member {
  color: string
  /** Longitudes and latitudes. */
  track: Position[]
  /** The same in the map's numbers. */
  line: Position[]
  isTrackHidden: boolean
  place?: Position
  sign?: Callout
  /** The track has grown, or the map has changed, since it was drawn. */
  isStale: boolean
}

/** Layout units between two points of a track that are worth drawing. */
const step = 3

/** Milliseconds between two looks at where everybody is. Members move every few seconds, but not together. */
const pause = 500

/** Where the members of a cowork are, and which way they came. */
export class MemberSigns {
  readonly #session: Session
  readonly #members = new Map<string, Member>()
  readonly #draw = paced(() => this.#show(), pause)
  /** The map's, which may be told another way between datums. */
  #crs: CoordinateSystem | undefined

  constructor(session: Session) {
    this.#session = session
    session.onDocument((document) => {
      if (document?.crs !== this.#crs) this.#moveAll()
      this.#crs = document?.crs
    })
    session.events.on('viewReplaced', () => this.#drawAll())
    let drawnAt = 0
    session.events.on(EventConst.MAP_SCALEVIEW_CHANGE, ({ scale }) => {
      const octave = Math.round(Math.log2(scale))
      if (octave !== drawnAt) this.#drawAll()
      drawnAt = octave
    })
    // Somebody who joins hears of those who are there while the map still opens.
    session.events.on('mapReplaced', () => this.#moveAll())
  }

  /** `label` stands on the sign in place of the name. */
  place(id: string, place: Position, name: string, label: string): void {
    const member = this.#member(id)
    member.place = place
    // Only the device's own user has a label.
    if (label) member.color = colors[0]
    if (member.sign?.title !== (label || name))
      member.sign = { place, title: label || name, color: member.color }
    this.#draw()
  }

  /** Without an id all signs go. */
  removePlace(id?: string): void {
    for (const [each, member] of this.#members) if (id === undefined || each === id) member.place = undefined
    this.#draw()
  }

  follow(id: string, place: Position): void {
    const member = this.#member(id)
    member.track.push(place)
    member.isStale = true
    this.#draw()
  }

  showTrack(id: string, isShown: boolean): void {
    const member = this.#member(id)
    member.isTrackHidden = !isShown
    member.isStale = true
    this.#draw()
  }

  /** Forgets everybody. */
  clear(): void {
    for (const id of this.#members.keys()) this.#session.view?.setOverlay(trackOf(id), [])
    this.#members.clear()
    this.#draw()
  }

  #member(id: string): Member {
    const known = this.#members.get(id)
    if (known) return known
    const color = colors[1 + (this.#members.size % (colors.length - 1))]
    const member = { color, track: [], line: [], isTrackHidden: false, isStale: true }
    this.#members.set(id, member)
    return member
  }

  #drawAll(): void {
    for (const member of this.#members.values()) member.isStale = true
    if (this.#members.size > 0) this.#draw()
  }

  #moveAll(): void {
    for (const member of this.#members.values()) member.line = []
    this.#drawAll()
  }

  #show(): void {
    const { view, document } = this.#session
    if (!view || !document) return
    // On a plan that lies nowhere on the earth nobody can be found.
    const isThere = isOnEarth(document.crs)
    const signs: Callout[] = []
    for (const [id, member] of this.#members) {
      const { place, sign, track, line, color, isTrackHidden } = member
      if (place && sign && isThere) {
        sign.place = onMap(document, [place])[0]
        signs.push(sign)
      }
      if (!member.isStale) continue
      member.isStale = false
      const isSeen = isThere && !isTrackHidden && track.length > 1
      if (isSeen) line.push(...onMap(document, track.slice(line.length)))
      view.setOverlay(trackOf(id), isSeen ? [trackItem(apart(line, step * view.pixel()), color)] : [])
    }
    view.setCallouts('members', signs, true)
  }
}

const trackOf = (id: string) => `track ${id}`

/** A day's walk has more points than a map can show: those that lie a distance apart, and the last. */
function apart(line: Position[], distance: number): Position[] {
  let last = line[0]
  return line.filter((position, place) => {
    const isFar = Math.hypot(position[0] - last[0], position[1] - last[1]) >= distance
    if (isFar) last = position
    return isFar || place === 0 || place === line.length - 1
  })
}

const trackItem = (coordinates: Position[], color: string): OverlayItem => ({
  geometry: { type: 'LineString', coordinates },
  style: { line: { symbol: 0, width: 0.6, color, opacity: 1 } },
})
