import { visitingOrder } from '@/engine/roads/visitingOrder'

/** Rounds in which stops may go over to another centre. */
const rounds = 10

/**
 * Shares stops among centres so that all ways together are short: for each centre its stops in their order, counted from 0.
 * `distances` are those from each place to each other, the centres first. Null when a stop can't be reached.
 */
export function sharedVisits(distances: readonly number[][], centres: number): number[][] | null {
  const stops = Array.from({ length: distances.length - centres }, (_, stop) => centres + stop)
  const routes = Array.from({ length: centres }, (_, centre) => [centre])
  /** What a stop adds to a way, between its neighbours there. */
  const detour = (route: readonly number[], at: number, stop: number): number => {
    const [before, after] = [route[at - 1]!, route[at]]
    const there = distances[before]![stop]!
    return after === undefined ? there : there + distances[stop]![after]! - distances[before]![after]!
  }
  const bestPlace = (stop: number) => {
    let best = { route: -1, at: 0, more: Number.POSITIVE_INFINITY }
    for (const [route, visits] of routes.entries())
      for (let at = 1; at <= visits.length; at++) {
        const more = detour(visits, at, stop)
        if (more < best.more) best = { route, at, more }
      }
    return best
  }

  const toCentre = (stop: number) => Math.min(...routes.map(([centre]) => distances[centre!]![stop]!))
  // Who lies near a centre draws others there.
  for (const stop of stops.toSorted((a, b) => toCentre(a) - toCentre(b))) {
    const { route, at } = bestPlace(stop)
    if (route < 0) return null
    routes[route]!.splice(at, 0, stop)
  }
  for (let round = 0, isBetter = true; isBetter && round < rounds; round++) {
    isBetter = false
    for (const stop of stops) {
      const from = routes.find((visits) => visits.includes(stop))!
      const place = from.indexOf(stop)
      from.splice(place, 1)
      const saved = detour(from, place, stop)
      const { route, at, more } = bestPlace(stop)
      const isShorter = more < saved - 1e-6
      if (isShorter) routes[route]!.splice(at, 0, stop)
      else from.splice(place, 0, stop)
      isBetter ||= isShorter
    }
  }
  const ordered = routes.map((places) =>
    visitingOrder(places.map((from) => places.map((to) => distances[from]![to]!)))?.map(
      (place) => places[place]!,
    ),
  )
  if (ordered.some((route) => !route)) return null
  return ordered.map((route) => route!.slice(1).map((stop) => stop - centres))
}
