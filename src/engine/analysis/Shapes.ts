import { decodeGeometry, encodeGeometry } from '../data/geopackage/geometryBlob'
import { saysMore, wkbStart } from '../data/geopackage/wellKnown'
import { type NativeGeos, nativeGeos } from '../geometry/geos'
import type { Geometry } from '../geometry/types'

/** Shapes in the library's own memory: they come and go as the data file stores them, never as positions. */
export class Shapes {
  readonly native: NativeGeos
  readonly #reader: number
  readonly #writer: number
  readonly #repair: number
  /** Room for eight numbers, and for one stored shape. */
  readonly #numbers: number
  #room = 0
  #size = 0

  /** With or without the heights of shapes that have them. */
  static async open(hasHeights = true): Promise<Shapes> {
    return new Shapes(await nativeGeos(), hasHeights)
  }

  private constructor(native: NativeGeos, hasHeights: boolean) {
    this.native = native
    this.#reader = native.GEOSWKBReader_create()
    // Rings left open are closed.
    native.GEOSWKBReader_setFixStructure(this.#reader, 1)
    this.#writer = native.GEOSWKBWriter_create()
    native.GEOSWKBWriter_setOutputDimension(this.#writer, hasHeights ? 3 : 2)
    native.GEOSWKBWriter_setFlavor(this.#writer, native.GEOSWKBFlavors.GEOS_WKB_ISO)
    // "Structure" keeps what overlapping parts cover together; the other method would cut it out.
    this.#repair = native.GEOSMakeValidParams_create()
    native.GEOSMakeValidParams_setMethod(this.#repair, native.GEOSMakeValidMethods.GEOS_MAKE_VALID_STRUCTURE)
    native.GEOSMakeValidParams_setKeepCollapsed(this.#repair, 0)
    this.#numbers = native.Module._malloc(64)
  }

  /** A shape as a data file keeps it, perhaps laid elsewhere first; 0 when nothing can be made of it. */
  readStored(stored: Uint8Array, lay?: (geometry: Geometry) => Geometry): number {
    try {
      if (!lay && !saysMore(stored)) return this.read(withoutHeader(stored))
      const geometry = decodeGeometry(stored)
      return geometry ? this.read(withoutHeader(encodeGeometry(lay?.(geometry) ?? geometry, 0))) : 0
    } catch {
      return 0
    }
  }

  /** A sound shape, or 0 when nothing can be made of it. */
  read(wkb: Uint8Array): number {
    const { native } = this
    if (wkb.length > this.#size) {
      native.Module._free(this.#room)
      this.#size = wkb.length * 2
      this.#room = native.Module._malloc(this.#size)
    }
    native.Module.HEAPU8.set(wkb, this.#room)
    const shape = native.GEOSWKBReader_read(this.#reader, this.#room, wkb.length)
    if (!shape || native.GEOSisValid(shape) === 1) return shape
    const repaired = native.GEOSMakeValidWithParams(shape, this.#repair)
    this.free(shape)
    if (!repaired || native.GEOSisEmpty(repaired) !== 1) return repaired
    this.free(repaired)
    return 0
  }

  write(shape: number): Uint8Array {
    const at = this.native.GEOSWKBWriter_write(this.#writer, shape, this.#numbers)
    const { HEAPU8, HEAPU32 } = this.native.Module
    const bytes = HEAPU8.slice(at, at + HEAPU32[this.#numbers / 4])
    this.native.GEOSFree(at)
    return bytes
  }

  /** The same shape after its bytes were changed. Takes it over. */
  changed(shape: number, change: (wkb: Uint8Array) => void): number {
    const wkb = this.write(shape)
    this.free(shape)
    change(wkb)
    return this.read(wkb)
  }

  free(...shapes: number[]): void {
    for (const shape of shapes) if (shape) this.native.GEOSGeom_destroy(shape)
  }

  copy(shape: number): number {
    return this.native.GEOSGeom_clone(shape)
  }

  /** Left, bottom, right, top. */
  box(shape: number): [number, number, number, number] {
    const at = this.#numbers
    this.native.GEOSGeom_getExtent(shape, at, at + 8, at + 16, at + 24)
    return [...this.native.Module.HEAPF64.subarray(at / 8, at / 8 + 4)] as ReturnType<Shapes['box']>
  }

  /** Takes the shapes over into one collection. */
  collect(shapes: number[], type = this.native.GEOSGeomTypes.GEOS_GEOMETRYCOLLECTION): number {
    const { Module: memory } = this.native
    const at = memory._malloc(shapes.length * 4 + 4)
    memory.HEAPU32.set(shapes, at / 4)
    const made = this.native.GEOSGeom_createCollection(type, at, shapes.length)
    memory._free(at)
    return made
  }

  /** Leaves of a result what has the wanted dimension and is no sliver; 0 when nothing does. Takes it over. */
  tidy(result: number, dimension: number, width: number): number {
    const { native } = this
    const parts = this.parts(result)
    const kept = parts.filter(
      (part) =>
        !native.GEOSisEmpty(part) &&
        native.GEOSGeom_getDimensions(part) === dimension &&
        (dimension < 2 || this.area(part) > this.length(part) * width),
    )
    if (kept.length && kept.length === parts.length) return result
    const made = kept.length
      ? this.collect(
          kept.map((part) => this.copy(part)),
          4 + dimension,
        )
      : 0
    this.free(result)
    return made
  }

  /** The shapes that one consists of. They live as long as it. */
  parts(shape: number): number[] {
    const count = shape && this.native.GEOSGetNumGeometries(shape)
    return Array.from({ length: count }, (_, n) => this.native.GEOSGetGeometryN(shape, n))
  }

  /** The same as shapes of their own. Takes it over. */
  apart(shape: number): number[] {
    const parts = this.parts(shape).map((part) => this.copy(part))
    this.free(shape)
    return parts
  }

  /** Takes the shapes over. Only those that meet are worked on together. */
  united(parts: number[]): number {
    const all = this.collect(parts)
    const one = this.native.GEOSDisjointSubsetUnion(all)
    this.free(all)
    return one
  }

  /** x and y in turn, for each of its lines. */
  lines(shape: number): Float64Array[] {
    const { native } = this
    return this.parts(shape).map((line) => {
      const count = native.GEOSGetNumCoordinates(line)
      const at = native.Module._malloc(count * 16)
      native.GEOSCoordSeq_copyToBuffer(native.GEOSGeom_getCoordSeq(line), at, 0, 0)
      const numbers = native.Module.HEAPF64.slice(at / 8, at / 8 + count * 2)
      native.Module._free(at)
      return numbers
    })
  }

  area(shape: number): number {
    return this.#measured(shape, this.native.GEOSArea)
  }

  length(shape: number): number {
    return this.#measured(shape, this.native.GEOSLength)
  }

  #measured(shape: number, measure: (shape: number, answer: number) => unknown): number {
    measure(shape, this.#numbers)
    return this.native.Module.HEAPF64[this.#numbers / 8]
  }
}

const withoutHeader = (stored: Uint8Array) =>
  stored.subarray(wkbStart(new DataView(stored.buffer, stored.byteOffset, stored.byteLength)))
