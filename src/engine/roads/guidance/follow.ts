import { type Heard, isRough } from '../../collect/judgePosition'
import { nearestOnLine } from '../../geometry/nearest'
import { metresAround } from '../metresAround'
import type { Course, Stretch } from './course'

/** How far somebody has come, as the positions of their device tell it. */
export interface Followed {
  /** Metres from the start of the way. */
  at: number
  /** When that was heard, in ms since 1970. Nothing was heard yet: undefined. */
  time?: number
  /** So many positions lay beside the way since. */
  astray: number
  state: 'under way' | 'astray' | 'arrived'
}

export const setOff: Followed = { at: 0, astray: 0, state: 'under way' }

/** Metres for each second that nobody on a road leaves behind. */
const fastest = 50
/** So many metres beside its middle somebody is still on a road, or in a corridor. */
const roadside = 25
const wallside = 12
/** Who is so near to the end of the way has arrived. */
const [nearOutside, nearInside] = [15, 5]
/** So many positions beside the way say that somebody has left it. One or two are the receiver's fault. */
const positionsAstray = 3

/**
 * Holds a position to the way. Where the way passes a place several times, on its way back or on another floor, the stretch
 * counts that can have been reached since the last position.
 */
export function follow(course: Course, last: Followed, heard: Heard): Followed {
  if (isRough(heard) || last.state === 'arrived') return last
  const seconds = last.time === undefined ? 0 : Math.max(1, (heard.time - last.time) / 1000)
  const reach = last.time === undefined ? course.length : seconds * fastest + heard.accuracy
  const near = places(course, heard).filter(({ stretch, away }) => away <= room(stretch) + heard.accuracy)
  const reached = near.filter(({ at }) => Math.abs(at - last.at) <= reach)
  const astray = last.astray + 1
  const floor = stretchAt(course, last.at).floor
  const rejoined = astray < positionsAstray ? [] : near.filter(({ stretch }) => stretch.floor === floor)
  const place = likeliest(reached, last.at) ?? likeliest(rejoined, last.at)
  if (!place) return { ...last, astray, state: astray < positionsAstray ? last.state : 'astray' }
  const end = place.stretch.floor === undefined ? nearOutside : nearInside
  const state = course.length - place.at <= end ? 'arrived' : 'under way'
  return { at: place.at, time: heard.time, astray: 0, state }
}

const room = ({ floor }: Stretch) => (floor === undefined ? roadside : wallside)

const stretchAt = ({ stretches }: Course, at: number): Stretch =>
  stretches.find(({ to }) => at < to) ?? stretches.at(-1)!

interface Place {
  stretch: Stretch
  /** Metres from the start of the way, and from the position that was heard. */
  at: number
  away: number
}

/** Nobody turns round without a reason, so metres back weigh more than metres on. */
function likeliest(places: Place[], last: number): Place | undefined {
  const cost = ({ at, away }: Place) => away + (at < last ? 0.5 * (last - at) : 0.1 * (at - last))
  return places.length ? places.reduce((best, place) => (cost(place) < cost(best) ? place : best)) : undefined
}

function places({ stretches }: Course, { place }: Heard): Place[] {
  const flat = metresAround(place)
  return stretches.map((stretch) => {
    const { away, distance, length } = nearestOnLine([stretch.a, stretch.b].map(flat), [0, 0])
    const share = length > 0 ? distance / length : 0
    return { stretch, at: stretch.from + share * (stretch.to - stretch.from), away }
  })
}
