/** What a model takes or answers. */
export interface Tensor {
  shape: number[]
  /** Code of its numbers: 0 float, 2 int32, 3 uint8, 9 int8. */
  type: number
  /** Whole numbers stand for (number - zero) × scale. */
  scale?: number | undefined
  zero?: number | undefined
}

const mark = 0x334c4654

/** Reads from a .tflite file what the runtime keeps to itself. */
export function readTflite(bytes: Uint8Array): { inputs: Tensor[]; outputs: Tensor[] } {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  if (bytes.length < 16 || view.getUint32(4, true) !== mark) throw new Error('This file is no model')
  const int = (at: number) => view.getInt32(at, true)
  const follow = (at: number) => at + view.getUint32(at, true)
  /** Where a field of a table stands, 0 when it is left out. */
  const field = (table: number, id: number) => {
    const index = table - int(table)
    const step = 4 + id * 2 < view.getUint16(index, true) ? view.getUint16(index + 4 + id * 2, true) : 0
    return step && table + step
  }
  const list = <T>(table: number, id: number, width: number, read: (at: number) => T): T[] => {
    const slot = field(table, id)
    if (!slot) return []
    const start = follow(slot)
    return Array.from({ length: view.getUint32(start, true) }, (_, place) => read(start + 4 + place * width))
  }
  const [graph] = list(follow(0), 2, 4, follow)
  if (graph === undefined) throw new Error('This model is empty')
  const tensors = list(graph, 0, 4, follow).map((tensor): Tensor => {
    const type = field(tensor, 1)
    const scaling = field(tensor, 4) && follow(field(tensor, 4))
    return {
      shape: list(tensor, 0, 4, int),
      type: type && view.getInt8(type),
      scale: scaling ? list(scaling, 2, 4, (at) => view.getFloat32(at, true))[0] : undefined,
      zero: scaling ? list(scaling, 3, 8, (at) => Number(view.getBigInt64(at, true)))[0] : undefined,
    }
  })
  const pick = (id: number) => list(graph, id, 4, int).map((place) => tensors[place]!)
  return { inputs: pick(1), outputs: pick(2) }
}
