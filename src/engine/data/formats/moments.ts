/** When each position of a line was taken: kept as the measures of its shape, in seconds since 1970. */
import type { Geometry } from '../../geometry/types'
import { decodeGeometry, encodeGeometry, measuresOf } from '../geopackage/geometryBlob'
import type { Feature } from '../types'

/** Measures of lines may be metres as well, but none is so long. */
const leastMoment = 1e8

/** `times` are as files write them, one for each position in their order; an empty one where nobody knows it. */
export function withMoments(geometry: Geometry, times: string[]): Pick<Feature, 'geometry' | 'original'> {
  const seconds = times.map((time) => Date.parse(time) / 1000)
  if (seconds.every(Number.isNaN)) return { geometry }
  const original = encodeGeometry(geometry, 0, seconds)
  return { geometry: decodeGeometry(original), original }
}

/** For each position its moment; undefined where none is known. */
export function momentsOf({ original }: Pick<Feature, 'original'>): (string | undefined)[] {
  const measures = original ? measuresOf(original) : []
  return measures.map((seconds) =>
    seconds >= leastMoment ? new Date(seconds * 1000).toISOString() : undefined,
  )
}
