import proj4 from 'proj4'
import { knownSystems, systemOf } from '../../geometry/crs'
import type { CoordinateSystem } from '../../geometry/types'

/** Datums whose figures of the earth can't be told apart, by the words that name them. */
const datums = [
  /wgs/i,
  /etrs/i,
  /nad.?83|american.*1983/i,
  /cgcs|china/i,
  /xi.?an/i,
  /beijing/i,
  /rgf/i,
  /jgd/i,
]

interface Projection {
  projName: string
  long0?: number
  to_meter?: number
  forward(point: { x: number; y: number }): { x: number; y: number }
}

/**
 * The system of a ".prj" file. These give no codes and names of their own; one that comes to the same as a system we
 * know is that system. Null when there is none that can be used.
 */
export function systemOfPrj(text: string): CoordinateSystem | null {
  const read = systemOf(text)
  return read && knownSystem(read)
}

/** The system that we know by its code, where the given one comes to the same; otherwise that itself. */
export function knownSystem(given: CoordinateSystem): CoordinateSystem {
  const datum = datums.find((words) =>
    words.test(/DATUM\s*\[\s*"([^"]*)"/i.exec(given.definition)?.[1] ?? ''),
  )
  if (given.code || !datum) return given
  const wanted = samples(given.definition)
  const known = knownSystems().find(
    ({ name, definition }) => datum.test(name) && isClose(samples(definition, wanted.meridian), wanted),
  )
  return known ?? given
}

interface Samples {
  meridian: number
  isGeographic: boolean
  numbers: number[]
}

/** Where a system puts two places near a meridian, in radians. */
function samples(definition: string, near?: number): Samples {
  const found: Projection = new (proj4 as unknown as { Proj: new (text: string) => Projection }).Proj(
    definition,
  )
  const meridian = near ?? found.long0 ?? 0
  const isGeographic = found.projName === 'longlat'
  if (isGeographic) return { meridian, isGeographic, numbers: [] }
  const places = [0.7, 0.3].map((latitude) => found.forward({ x: meridian + 0.02, y: latitude }))
  return { meridian, isGeographic, numbers: places.flatMap(({ x, y }) => [x, y]) }
}

/** Within a centimetre. */
const isClose = (a: Samples, b: Samples) =>
  a.isGeographic === b.isGeographic && a.numbers.every((number, i) => Math.abs(number - b.numbers[i]!) < 0.01)
