/*
 * Adds up the area of a shape in well-known binary, polygon by polygon: the first ring counts in
 * full, later ones are holes and are taken off. `read` calls itself for the parts of whatever
 * isn't code 3, and answers the offset behind what it has read, where the next part begins.
 */
import { wkbKind, wkbStart } from '../geopackage/wellKnown'

/** The ground that a region takes, holes left out, in the units of its positions. */
export function regionArea(blob: Uint8Array): number {
  const view = new DataView(blob.buffer, blob.byteOffset, blob.byteLength)
  let area = 0
  const read = (start: number): number => {
    const little = view.getUint8(start) === 1
    const { code, numbers } = wkbKind(view.getUint32(start + 1, little))
    let at = start + 9
    let count = view.getUint32(start + 5, little)
    if (code !== 3) {
      for (; count > 0; count--) at = read(at)
      return at
    }
    for (let ring = 0; ring < count; ring++) {
      const length = view.getUint32(at, little)
      const size = ringArea(view, at + 4, length, numbers * 8, little)
      area += ring === 0 ? size : -size
      at += 4 + length * numbers * 8
    }
    return at
  }
  read(wkbStart(view))
  return Math.max(0, area)
}

function ringArea(view: DataView, start: number, length: number, step: number, little: boolean): number {
  if (length === 0) return 0
  // Positions count from the first one, as products of large coordinates would lose the digits
  // that matter in small rings.
  const [left, bottom] = [view.getFloat64(start, little), view.getFloat64(start + 8, little)]
  let [x, y, double] = [0, 0, 0]
  for (let at = start + step; at < start + length * step; at += step) {
    const nextX = view.getFloat64(at, little) - left
    const nextY = view.getFloat64(at + 8, little) - bottom
    double += x * nextY - nextX * y
    x = nextX
    y = nextY
  }
  return Math.abs(double) / 2
}
