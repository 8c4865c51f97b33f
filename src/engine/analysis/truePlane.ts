import { carried } from '../geometry/carried'
import { isGeographic, isPlaced, transformer, wgs84 } from '../geometry/crs'
import { looksLikeDegrees } from '../geometry/looksLikeDegrees'
import type { Bounds, CoordinateSystem, Geometry, Position } from '../geometry/types'
import { eachPosition } from './storedShape'

/** A plane around a place, on which lengths are true. */
export interface Plane {
  there(position: Position): Position
  /** Straight lines of the data may bend there: they get vertices enough for a zone this wide. */
  lay(geometry: Geometry, width: number): Geometry
  /** Takes a shape of the library, as well-known binary, back to where the data lie. */
  liftOff(wkb: Uint8Array): void
}

/** Degrees between the middles of planes: within them lengths err by a hundred-thousandth. */
const apart = 0.5

/** Share of a zone's width by which a line may miss its true way. */
const bend = 0.002

/** Units that differ so little from a metre count as one, as on every national grid. */
const close = 0.002

/** A plane for each place of data whose own units are no metres; null where they are, or where nobody knows. */
export function truePlanes(given: CoordinateSystem, bounds: Bounds): ((position: Position) => Plane) | null {
  if (!isPlaced(given) && !looksLikeDegrees(bounds)) return null
  const crs = isPlaced(given) ? given : wgs84
  const toEarth = transformer(crs, wgs84) ?? ((position: Position) => position)
  const planes = new Map<string, Plane>()
  const planeAt = (position: Position): Plane => {
    const [x, y] = toEarth(position)
    const [lon, lat] = [
      Math.round(x / apart) * apart,
      Math.max(-90, Math.min(90, Math.round(y / apart) * apart)),
    ]
    const key = `${lon} ${lat}`
    const known = planes.get(key) ?? makePlane(crs, lon, lat)
    planes.set(key, known)
    return known
  }
  const { left, bottom, right, top } = bounds
  const corners = [left, right].flatMap((x) => [bottom, top].map((y) => [x, y]))
  const isTrue = (place: Position) => {
    const { there } = planeAt(place)
    const [x, y] = there(place)
    return [
      [1, 0],
      [0, 1],
    ].every(([dx, dy]) => {
      const [bx, by] = there([place[0] + 100 * dx, place[1] + 100 * dy])
      return Math.abs(Math.hypot(bx - x, by - y) / 100 - 1) < close
    })
  }
  return !isGeographic(crs) && corners.every(isTrue) ? null : planeAt
}

function makePlane(crs: CoordinateSystem, lon: number, lat: number): Plane {
  const plane = {
    name: '',
    definition: `+proj=aeqd +lat_0=${lat} +lon_0=${lon} +datum=WGS84 +units=m +no_defs`,
  }
  const there = transformer(crs, plane)!
  const back = transformer(plane, crs)!
  const around = isGeographic(crs) ? 360 : 0
  return {
    there,
    lay(geometry, width) {
      return carried(geometry, there, Math.max(width, 1) * bend)
    },
    liftOff(wkb) {
      const view = new DataView(wkb.buffer, wkb.byteOffset, wkb.byteLength)
      eachPosition(view, 0, (at) => {
        const [x, y] = back([view.getFloat64(at, true), view.getFloat64(at + 8, true)])
        // What reaches across the edge of the world stays in one piece.
        view.setFloat64(at, around ? x - around * Math.round((x - lon) / around) : x, true)
        view.setFloat64(at + 8, y, true)
      })
    },
  }
}
