/** A binary glTF file out of its description and its numbers; these come in wholes of four bytes. */
export function packModel(description: object, numbers: readonly ArrayBufferView[]): Uint8Array<ArrayBuffer> {
  const json = JSON.stringify(description)
  // Longer texts than their number of letters would end in the middle.
  const bytes = new TextEncoder().encode(json)
  const text = new Uint8Array(Math.ceil(bytes.length / 4) * 4).fill(32)
  text.set(bytes)
  const length = numbers.reduce((sum, { byteLength }) => sum + byteLength, 0)
  const size = 28 + text.length + length
  const file = new Uint8Array(size)
  file.set(new Uint8Array(new Uint32Array([0x46546c67, 2, size, text.length, 0x4e4f534a]).buffer))
  file.set(text, 20)
  file.set(new Uint8Array(new Uint32Array([length, 0x004e4942]).buffer), 20 + text.length)
  let at = 28 + text.length
  for (const { buffer, byteOffset, byteLength } of numbers) {
    file.set(new Uint8Array(buffer, byteOffset, byteLength), at)
    at += byteLength
  }
  return file
}
