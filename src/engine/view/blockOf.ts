import type { ViewBlock } from '../data/types'
import type { ObjectStyle } from '../document/style'
import { linesOf } from '../geometry/lines'
import type { Geometry, Line } from '../geometry/types'

interface Drawn {
  geometry: Geometry
  style?: ObjectStyle
  text?: string
}

/** Single objects in the form in which datasets answer, so that one painter draws both. */
export function blockOf(items: readonly Drawn[]): ViewBlock {
  const objects = [0]
  const parts = [0]
  const coordinates: number[] = []
  for (const { geometry } of items) {
    for (const part of partsOf(geometry)) {
      for (const [x, y] of part) coordinates.push(x, y)
      parts.push(coordinates.length / 2)
    }
    objects.push(parts.length - 1)
  }
  return {
    ids: Float64Array.from(items, (_, place) => place),
    objects: Uint32Array.from(objects),
    parts: Uint32Array.from(parts),
    coordinates: Float64Array.from(coordinates),
    shapes: Uint8Array.from(items, ({ geometry }) => shapeOf(geometry)),
    values: {},
    // A point that has a marker of its own is a marker with words, else it is a text.
    texts: items.map(({ text, geometry, style }) =>
      shapeOf(geometry) || style?.marker ? null : (text ?? null),
    ),
    styles: items.map(({ style }) => style ?? null),
    thinned: false,
  }
}

/** As datasets keep them: several points are one part. */
export function partsOf(geometry: Geometry): Line[] {
  return geometry.type === 'MultiPoint' ? [geometry.coordinates] : linesOf(geometry)
}

function shapeOf({ type }: Geometry): 0 | 1 | 2 {
  if (type === 'Point' || type === 'MultiPoint') return 0
  return type === 'LineString' || type === 'MultiLineString' ? 1 : 2
}
