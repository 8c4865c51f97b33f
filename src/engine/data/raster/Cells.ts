/** The cells of one tile, row by row from the top. */
export interface Cells {
  width: number
  height: number
  bands: (Uint8Array | Uint16Array | Float32Array)[]
  /** 0 where a cell has no value; absent when all have one. */
  mask?: Uint8Array
}
