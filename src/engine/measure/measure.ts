import { azimuth } from '../geometry/azimuth'
import { lineLength } from '../geometry/lineLength'
import { regionArea } from '../geometry/regionArea'
import type { Line } from '../geometry/types'

export type Measured = 'length' | 'area' | 'angle'

/** Told after every change that leaves a point. */
export interface Measurement {
  /** Longitude and latitude of the last point; `index` tells it from an earlier one on the same place. */
  curPoint: { x: number; y: number; index: number }
  /** Metres, or square metres. */
  curResult?: number
  /** Degrees from north, clockwise, in which the last leg runs. */
  curAngle?: number
}

/** What a line of longitudes and latitudes comes to. */
export function measure(kind: Measured, line: Line): Measurement {
  const [x, y] = line[line.length - 1]
  const curPoint = { x, y, index: line.length - 1 }
  if (kind === 'angle')
    return { curPoint, curAngle: line.length > 1 ? azimuth(line[line.length - 2], [x, y]) : 0 }
  if (kind === 'length') return { curPoint, curResult: lineLength(line) }
  const isRegion = line.length > 2
  return {
    curPoint,
    curResult: isRegion ? regionArea({ type: 'Polygon', coordinates: [[...line, line[0]]] }) : 0,
  }
}
