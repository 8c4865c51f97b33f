/*
 * Turns viewpoints given in metres of the plan into a scene's opening camera and its named routes.
 * Each view takes the same path: the plan gives its degrees, the ground its height, and its two
 * places the heading. Plan and ground have to share one set of metres, as both are asked about the
 * same spot.
 */
import type { Position } from '@/engine/geometry/types'
import type { Route, Stand } from '@/engine/scene/types'
import type { Ground } from './ground'
import type { Plan } from './plan'

/** Where one stands, in metres of the plan and above the ground, and what one looks at there. */
interface View {
  from: Position
  up: number
  /**
   * Gives the direction alone: its distance changes nothing, and the tilt comes from `pitch`.
   */
  to: Position
  pitch: number
  /** From the stop before. */
  seconds?: number
}

/** The first sight of the town: from over the river to the old town and the hills. */
const first: View = { from: [1160, 590], up: 150, to: [1290, 1350], pitch: -13 }

/**
 * Keys become the routes' names. The round trip ends on the view it began with, which closes the
 * circle.
 */
const flights: Record<string, View[]> = {
  'Along the river': [
    { from: [330, 890], up: 60, to: [900, 1010], pitch: -12 },
    { from: [760, 930], up: 45, to: [1250, 1130], pitch: -9, seconds: 8 },
    { from: [1130, 985], up: 34, to: [1600, 1010], pitch: -8, seconds: 8 },
    { from: [1500, 960], up: 36, to: [2000, 920], pitch: -8, seconds: 8 },
    { from: [1960, 830], up: 48, to: [2450, 1010], pitch: -10, seconds: 8 },
    { from: [2330, 790], up: 90, to: [1500, 1200], pitch: -13, seconds: 10 },
  ],
  'Round the old town': [
    { from: [1250, 780], up: 110, to: [1250, 1330], pitch: -13 },
    { from: [1790, 1010], up: 110, to: [1250, 1330], pitch: -13, seconds: 9 },
    { from: [1800, 1560], up: 100, to: [1250, 1330], pitch: -13, seconds: 9 },
    { from: [1290, 1900], up: 80, to: [1250, 1330], pitch: -13, seconds: 9 },
    { from: [720, 1620], up: 100, to: [1250, 1330], pitch: -13, seconds: 9 },
    { from: [700, 1040], up: 110, to: [1250, 1330], pitch: -13, seconds: 9 },
    { from: [1250, 780], up: 110, to: [1250, 1330], pitch: -13, seconds: 9 },
  ],
}

export function standsIn(plan: Plan, ground: Ground): { camera: Stand; routes: Route[] } {
  const round = (value: number, digits: number) => Number(value.toFixed(digits))
  const stand = ({ from, up, to, pitch }: View): Stand => {
    const [x, y] = plan.toDegrees(from)
    // East goes before north, so the angle runs clockwise from north: 130 east and 760 north make
    // 9.7.
    const heading = (Math.atan2(to[0]! - from[0]!, to[1]! - from[1]!) * 180) / Math.PI
    // To the west the angle is negative, so a full turn is added: -63.7 becomes 296.3.
    return {
      ...{ x: round(x!, 6), y: round(y!, 6), z: round(ground.at(from) + up, 1) },
      ...{ heading: round((heading + 360) % 360, 1), pitch },
    }
  }
  // A route's first stop has none before it, so its seconds become 0.
  const routes = Object.entries(flights).map(([name, views]) => ({
    name,
    stops: views.map((view) => ({ ...stand(view), seconds: view.seconds ?? 0 })),
  }))
  return { camera: stand(first), routes }
}
