import type { Shapes } from './Shapes'
import { sideZone } from './sideZone'

/** How far a zone reaches to each side, in units of the shapes. Sides are for flat ends alone. */
export interface Zone {
  left: number
  right: number
}

export interface Ends {
  isFlat: boolean
  /** Of a semicircle. */
  segments: number
}

/** Makes zones around shapes; 0 where that failed. Flat ends and single sides are for lines alone. */
export function zonesAround(shapes: Shapes, { isFlat, segments }: Ends) {
  const { native } = shapes
  const { GEOSBUF_CAP_FLAT: flat, GEOSBUF_CAP_ROUND: round } = native.GEOSBufCapStyles
  const parameters = native.GEOSBufferParams_create()
  native.GEOSBufferParams_setQuadrantSegments(parameters, Math.max(1, Math.round(segments / 2)))
  return (shape: number, { left, right }: Zone): number => {
    const isLine = native.GEOSGeom_getDimensions(shape) === 1
    if (!isFlat || !isLine || left === right) {
      native.GEOSBufferParams_setEndCapStyle(parameters, isFlat && isLine ? flat : round)
      return native.GEOSBufferWithParams(shape, parameters, left || right)
    }
    const sides = shapes
      .lines(shape)
      .flatMap((line) => [
        left && sideZone(shapes, line, left, segments),
        right && sideZone(shapes, line, -right, segments),
      ])
    return shapes.united(sides.filter(Boolean))
  }
}
