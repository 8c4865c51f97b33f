import { addCoordinateTransforms, get, type Projection } from 'ol/proj'
import { register } from 'ol/proj/proj4'
import proj4 from 'proj4'
import { transformer, webMercator, wgs84 } from '../geometry/crs'
import type { Bounds, CoordinateSystem } from '../geometry/types'
import { perMillimetre } from '../symbols/paths'

const names = new Map<string, string>()

/** The coordinate system as the map library knows it. */
export function projectionOf(system: CoordinateSystem): Projection {
  const { definition } = system
  // A map of the online maps' own system shows them as they are.
  const transformation = transformer(webMercator, system) && system.transformation
  const key = transformation ? JSON.stringify([definition, transformation]) : definition
  let name = names.get(key)
  if (!name) {
    const code = !transformation && system.code && `EPSG:${system.code}`
    // A definition of one's own may carry a code that others use with another definition.
    name = code && ![...names.values()].includes(code) ? code : `own:${names.size}`
    if (!get(name)) {
      proj4.defs(name, definition)
      register(proj4)
      if (transformation) placeTiles(name, system)
    }
    names.set(key, name)
  }
  return get(name)!
}

/** Online maps come to a map that has its own way between datums as its data do. */
function placeTiles(name: string, system: CoordinateSystem): void {
  for (const tiles of [webMercator, wgs84]) {
    const [forth, back] = [transformer(tiles, system), transformer(system, tiles)]
    if (forth && back) addCoordinateTransforms(`EPSG:${tiles.code}`, name, forth, back)
  }
}

/** Metres of one map unit. */
export function metersPerUnit(system: CoordinateSystem): number {
  return projectionOf(system).getMetersPerUnit() ?? 1
}

/** Map units of one layout unit at 1:`scale`. */
export function resolutionAt(scale: number, system: CoordinateSystem): number {
  return scale / (1000 * perMillimetre * metersPerUnit(system))
}

/** N of "1:N", free of what rounding adds: a scale of 25,000 comes back as 25,000. */
export function scaleAt(resolution: number, system: CoordinateSystem): number {
  return Number((resolution * 1000 * perMillimetre * metersPerUnit(system)).toPrecision(12))
}

/** Map units of one layout unit at which an area may be fitted: around no more than a point, 1:5,000 shows what lies there. */
export function leastResolution({ left, bottom, right, top }: Bounds, system: CoordinateSystem): number {
  const metres = Math.max(right - left, top - bottom) * metersPerUnit(system)
  return metres < 1 ? resolutionAt(5000, system) : 0
}
