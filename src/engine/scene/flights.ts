import type { Route, Stand } from './types'

/** Seconds for one way round. */
const round = 48
const metresInDegree = 111_320

/** Where the camera is after so many seconds; null when it has arrived. It passes the stops in one smooth curve. */
export function flightAlong(stops: Route['stops']): (seconds: number) => Stand | null {
  const way = unwound(stops)
  const times = way.map((_, n) => way.slice(1, n + 1).reduce((sum, { seconds }) => sum + seconds, 0))
  return (seconds) => {
    if (seconds >= times.at(-1)!) return null
    const n = times.findLastIndex((time) => time <= seconds)
    const length = times[n + 1] - times[n]
    const share = (seconds - times[n]) / length
    const at = (key: keyof Stand) => {
      /** How fast it changes at a stop: at the ends not at all, so that the flight begins and ends gently. */
      const pace = (stop: number) =>
        stop === 0 || stop === way.length - 1
          ? 0
          : (way[stop + 1][key] - way[stop - 1][key]) / (times[stop + 1] - times[stop - 1])
      return curve(way[n][key], way[n + 1][key], pace(n) * length, pace(n + 1) * length, share)
    }
    const heading = (((at('heading') % 360) + 360) % 360) as number
    return { x: at('x'), y: at('y'), z: at('z'), heading, pitch: at('pitch') }
  }
}

/** Round a place at the distance and height of where the camera is, with the place always in the middle. */
export function flightRound(
  [x0, y0, z0]: [x: number, y: number, z: number],
  { x, y, z }: Stand,
): (seconds: number) => Stand {
  const wide = metresInDegree * Math.cos((y0 * Math.PI) / 180)
  const [east, north] = [(x - x0) * wide, (y - y0) * metresInDegree]
  const distance = Math.max(30, Math.hypot(east, north))
  const start = Math.atan2(east, north)
  const pitch = (-Math.atan2(z - z0, distance) * 180) / Math.PI
  return (seconds) => {
    const angle = start + (seconds / round) * 2 * Math.PI
    return {
      x: x0 + (distance * Math.sin(angle)) / wide,
      y: y0 + (distance * Math.cos(angle)) / metresInDegree,
      z,
      heading: ((((angle * 180) / Math.PI + 180) % 360) + 360) % 360,
      pitch,
    }
  }
}

/** Between two values, with the pace at both ends. */
function curve(from: number, to: number, pace: number, nextPace: number, share: number): number {
  const [square, cube] = [share ** 2, share ** 3]
  return (
    from * (2 * cube - 3 * square + 1) +
    pace * (cube - 2 * square + share) +
    to * (3 * square - 2 * cube) +
    nextPace * (cube - square)
  )
}

/** Turns and ways take the shorter side: from 350° to 10° it is 20° on, and the same across the date line. */
function unwound(stops: Route['stops']): Route['stops'] {
  const way: Route['stops'][number][] = []
  for (const stop of stops) {
    const before = way.at(-1)
    const near = (key: 'heading' | 'x') =>
      before ? stop[key] + Math.round((before[key] - stop[key]) / 360) * 360 : stop[key]
    way.push({ ...stop, heading: near('heading'), x: near('x'), seconds: Math.max(0.1, stop.seconds) })
  }
  return way
}
