/**
 * Types the one call that unpacking makes; a mask, where there is one, has 0 for pixels without a
 * value.
 */
declare module 'lerc' {
  type Values =
    Int8Array | Uint8Array | Int16Array | Uint16Array | Int32Array | Uint32Array | Float32Array | Float64Array
  const lerc: {
    decode(
      packed: ArrayBuffer,
      options: { returnPixelInterleavedDims: boolean },
    ): { pixels: Values[]; mask: Uint8Array | null }
  }
  export default lerc
}
