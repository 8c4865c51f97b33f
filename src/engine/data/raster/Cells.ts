/** The cells of one tile, row by row from the top. */
export interface Cells {
  width: number
  height: number
  bands: (Uint8Array | Uint16Array | Float32Array)[]
  /** How much is seen of each cell, from 0, where it has no value, to 255; absent when all are seen whole. */
  opacity?: Uint8Array | undefined
}

/** A tile of a picture as screens have it. From the lowest byte on, each pixel is red, green, blue and how much is seen. */
export interface Pixels {
  width: number
  height: number
  pixels: Uint32Array<ArrayBuffer>
}
