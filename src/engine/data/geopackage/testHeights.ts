import type { Geometry } from '../../geometry/types'
import { encodeGeometry } from './geometryBlob'
import { walkPositions } from './walkPositions'
import { wkbStart } from './wellKnown'

/** For tests: a shape as some other programs store it, with a height that is no number in place of each 9. */
export function withOddHeights(geometry: Geometry): Uint8Array {
  const shape = encodeGeometry(geometry, 4326)
  const view = new DataView(shape.buffer)
  walkPositions(view, wkbStart(view), ({ at, count, kind, little }) => {
    for (let height = at + 16; height < at + count * kind.numbers * 8; height += kind.numbers * 8)
      if (view.getFloat64(height, little) === 9) view.setFloat64(height, Number.NaN, little)
  })
  return shape
}
