/** Shapes between the library, which knows well-known binary alone, and the data file, which puts a header before it. */
import { wkbKind } from '../data/geopackage/wellKnown'
import type { Bounds, Position } from '../geometry/types'

const polygon = 3
/** From a single shape to the collection of its kind. */
const toMany = 3

/** Calls for the place of each position; answers where the shape ends. */
function eachPosition(view: DataView, start: number, take: (at: number) => void): number {
  const { code, numbers } = wkbKind(view.getUint32(start + 1, true))
  let at = start + 5
  const count = () => {
    at += 4
    return view.getUint32(at - 4, true)
  }
  const positions = (many: number) => {
    for (const end = at + many * numbers * 8; at < end; at += numbers * 8) take(at)
  }
  if (code === 1) positions(1)
  else if (code === 2) positions(count())
  else if (code === polygon) for (let rings = count(); rings > 0; rings--) positions(count())
  else for (let parts = count(); parts > 0; parts--) at = eachPosition(view, at, take)
  return at
}

/** Changes the positions of a shape where they stand. */
export function movePositions(wkb: Uint8Array, way: (position: Position) => Position): void {
  const view = new DataView(wkb.buffer, wkb.byteOffset, wkb.byteLength)
  eachPosition(view, 0, (at) => {
    const [x, y] = way([view.getFloat64(at, true), view.getFloat64(at + 8, true)])
    view.setFloat64(at, x, true)
    view.setFloat64(at + 8, y, true)
  })
}

/**
 * A shape as the data file keeps it, and its box; null when it has no place. `isMany` wraps a single one, as datasets
 * of lines and regions promise to other programs.
 */
export function storedShape(
  wkb: Uint8Array,
  srsId: number,
  isMany: boolean,
): { bytes: Uint8Array; bounds: Bounds } | null {
  const from = new DataView(wkb.buffer, wkb.byteOffset, wkb.byteLength)
  const bounds = { left: Infinity, bottom: Infinity, right: -Infinity, top: -Infinity }
  let isSound = true
  eachPosition(from, 0, (at) => {
    const [x, y] = [from.getFloat64(at, true), from.getFloat64(at + 8, true)]
    if (!Number.isFinite(x + y)) isSound = false
    if (x < bounds.left) bounds.left = x
    if (x > bounds.right) bounds.right = x
    if (y < bounds.bottom) bounds.bottom = y
    if (y > bounds.top) bounds.top = y
  })
  if (!isSound || bounds.left > bounds.right) return null
  const type = from.getUint32(1, true)
  const { code } = wkbKind(type)
  const wrap = isMany && code <= polygon ? 9 : 0
  const header = code === 1 && !wrap ? 8 : 40
  const bytes = new Uint8Array(header + wrap + wkb.length)
  const view = new DataView(bytes.buffer)
  bytes.set([0x47, 0x50, 0, header > 8 ? 3 : 1])
  view.setInt32(4, srsId, true)
  if (header > 8)
    for (const [n, value] of [bounds.left, bounds.right, bounds.bottom, bounds.top].entries())
      view.setFloat64(8 + 8 * n, value, true)
  if (wrap) {
    view.setUint8(header, 1)
    view.setUint32(header + 1, type + toMany, true)
    view.setUint32(header + 5, 1, true)
  }
  bytes.set(wkb, header + wrap)
  return { bytes, bounds }
}

/** A region within a closed ring, given as x and y of each corner in turn. */
export function regionOfRing(ring: number[]): Uint8Array {
  const wkb = new Uint8Array(13 + ring.length * 8)
  const view = new DataView(wkb.buffer)
  view.setUint8(0, 1)
  view.setUint32(1, polygon, true)
  view.setUint32(5, 1, true)
  view.setUint32(9, ring.length / 2, true)
  for (const [n, value] of ring.entries()) view.setFloat64(13 + 8 * n, value, true)
  return wkb
}
