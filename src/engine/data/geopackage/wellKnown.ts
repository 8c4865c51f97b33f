/** The frame of well-known binary shapes, as GeoPackage wraps them. */
import { DataError } from '../DataError'

/** Bytes of the box in the header, by its kind in the header's flags. */
const boxSizes = [0, 32, 48, 48, 64]

/** Where the well-known binary begins. */
export function wkbStart(view: DataView): number {
  if (view.byteLength < 8 || view.getUint16(0) !== 0x4750)
    throw new DataError('Damaged', 'A geometry has no proper header')
  return 8 + (boxSizes[(view.getUint8(3) >> 1) & 7] ?? 0)
}

export interface WkbKind {
  /** The type without its dimensions. */
  code: number
  /** How many numbers make a position. */
  numbers: number
  /** Whether the third of them is a height. */
  height: boolean
  /** Whether the last of them is a measure: a moment, or a way along a line. */
  measure: boolean
}

/** Heights and measures are marked by thousands, or by the highest bits in older files. */
export function wkbKind(type: number): WkbKind {
  const plain = type & 0x0fffffff
  const thousands = Math.floor(plain / 1000)
  const height = (thousands & 1) === 1 || type >>> 31 === 1
  const measure = (thousands & 2) === 2 || ((type >>> 30) & 1) === 1
  return { code: plain % 1000, numbers: 2 + Number(height) + Number(measure), height, measure }
}

/** Some programs store heights that are no numbers: these count as none. */
export const heightOf = (stored: number | undefined): number =>
  stored !== undefined && Number.isFinite(stored) ? stored : 0

/** Curves, surfaces and collections of several kinds: other programs store them, our geometries have no word for them. */
export const isForeign = (bytes: Uint8Array) => kindOf(bytes).code > 6

/** Shapes of which our geometries can't say everything: they are kept as they are stored. */
export function saysMore(bytes: Uint8Array): boolean {
  const { code, measure } = kindOf(bytes)
  return code > 6 || measure
}

export function kindOf(bytes: Uint8Array): WkbKind {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const start = wkbStart(view)
  return wkbKind(view.getUint32(start + 1, view.getUint8(start) === 1))
}

/** The same shape, said to be in the system of this number. */
export function inSystem(bytes: Uint8Array, srsId: number): Uint8Array {
  const copy = bytes.slice()
  new DataView(copy.buffer).setInt32(4, srsId, (copy[3]! & 1) === 1)
  return copy
}
