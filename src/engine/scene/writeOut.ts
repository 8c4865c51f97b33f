import { packModel } from './packModel'
import { reach } from './reach'

/** The parts of a glTF file that repeated meshes have to do with. */
interface Description {
  accessors: Accessor[]
  bufferViews: { buffer: number; byteOffset?: number; byteLength: number; byteStride?: number }[]
  buffers: { byteLength: number; uri?: string }[]
  meshes: { primitives: Primitive[] }[]
  nodes: { mesh?: number; extensions?: { [repeating]?: Repetition } }[]
  extensionsUsed?: string[]
  extensionsRequired?: string[]
}
interface Accessor {
  bufferView?: number
  byteOffset?: number
  componentType: number
  type: string
  count: number
  sparse?: object
}
interface Primitive {
  attributes: Record<string, number>
  indices?: number
}
interface Repetition {
  attributes: { TRANSLATION?: number; SCALE?: number }
}

/** How binary files begin. */
const glTF = 0x46546c67
const repeating = 'EXT_mesh_gpu_instancing'
const kinds = { 5121: Uint8Array, 5123: Uint16Array, 5125: Uint32Array, 5126: Float32Array } as const
const widths: Record<string, number> = { SCALAR: 1, VEC2: 2, VEC3: 3, VEC4: 4 }
/** Corners that are written out at the most; each takes about 20 bytes. */
const most = 1_000_000
/** A wood is divided into so many parts on each side: those out of sight aren't drawn. */
const divisions = 8

/**
 * A model may name a mesh once and the many places where it stands: trees, lamps. Drawn one by one, they take a device
 * without a graphics card longer than all the rest of a scene; so neighbours become one mesh. Null for a file that repeats
 * nothing, or not in this plain way, and for one that is no binary glTF.
 */
export async function writeOut(file: Blob): Promise<Uint8Array<ArrayBuffer> | null> {
  const head = new DataView(await file.slice(0, 20).arrayBuffer())
  if (head.byteLength < 20 || head.getUint32(0, true) !== glTF) return null
  const end = 20 + head.getUint32(12, true)
  const model: Description = JSON.parse(await file.slice(20, end).text())
  if (!model.extensionsUsed?.includes(repeating) || !isPlain(model)) return null
  const numbers = new Numbers(model, await file.slice(end + 8).arrayBuffer())
  for (const node of model.nodes) {
    const { TRANSLATION, SCALE } = node.extensions?.[repeating]?.attributes ?? {}
    if (TRANSLATION === undefined) continue
    const places = numbers.read(TRANSLATION)
    const scales = SCALE === undefined ? places.map(() => 1) : numbers.read(SCALE)
    const groups = neighbours(places)
    const primitives = model.meshes[node.mesh!].primitives.flatMap((once) =>
      groups.map((group) => repeat(once, group, places, scales, numbers)),
    )
    node.mesh = model.meshes.push({ primitives }) - 1
    delete node.extensions![repeating]
  }
  for (const list of ['extensionsUsed', 'extensionsRequired'] as const)
    model[list] = model[list]?.filter((name) => name !== repeating)
  return packModel(model, numbers.all)
}

/** The numbers that a model came with, and those that are added to it. */
class Numbers {
  readonly all: ArrayBufferView[]
  readonly #model: Description
  readonly #old: ArrayBuffer

  constructor(model: Description, old: ArrayBuffer) {
    this.#model = model
    this.#old = old
    this.all = [new Uint8Array(old)]
    model.buffers[0].byteLength = old.byteLength
  }

  read(accessor: number) {
    const { bufferView, byteOffset = 0, componentType, type, count } = this.#model.accessors[accessor]
    const start = (this.#model.bufferViews[bufferView!].byteOffset ?? 0) + byteOffset
    const Kind = kinds[componentType as keyof typeof kinds]
    return new Kind(this.#old.slice(start, start + count * widths[type] * Kind.BYTES_PER_ELEMENT))
  }

  add(numbers: ArrayBufferView, accessor: Accessor): number {
    const { accessors, bufferViews, buffers } = this.#model
    const { byteLength } = numbers
    const bufferView = bufferViews.push({ buffer: 0, byteOffset: buffers[0].byteLength, byteLength }) - 1
    buffers[0].byteLength += byteLength
    this.all.push(numbers)
    return accessors.push({ ...accessor, bufferView, byteOffset: 0 }) - 1
  }

  like = (accessor: number) => this.#model.accessors[accessor]
}

type List = ReturnType<Numbers['read']>

function repeat(
  once: Primitive,
  group: readonly number[],
  places: List,
  scales: List,
  numbers: Numbers,
): Primitive {
  const corners = numbers.like(once.attributes.POSITION).count
  const count = corners * group.length
  const attributes = Object.entries(once.attributes).map(([name, accessor]) => {
    const values = numbers.read(accessor)
    const all = new (values.constructor as typeof Float32Array)(values.length * group.length)
    group.forEach((place, n) => {
      const at = (value: number, m: number) =>
        value * scales[place * 3 + (m % 3)] + places[place * 3 + (m % 3)]
      all.set(name === 'POSITION' ? values.map(at) : values, n * values.length)
    })
    const bounds = name === 'POSITION' ? reach(all) : {}
    return [name, numbers.add(all, { ...numbers.like(accessor), ...bounds, count })]
  })
  const order = numbers.read(once.indices!)
  const indices = new Uint32Array(order.length * group.length)
  for (let n = 0; n < indices.length; n++)
    indices[n] = order[n % order.length] + Math.floor(n / order.length) * corners
  const accessor = { componentType: 5125, type: 'SCALAR', count: indices.length }
  return { ...once, attributes: Object.fromEntries(attributes), indices: numbers.add(indices, accessor) }
}

/** Which places lie together. The second axis goes up. */
function neighbours(places: List): number[][] {
  const { min, max } = reach(places)
  const groups = new Map<string, number[]>()
  for (let n = 0; n < places.length / 3; n++) {
    const cell = [0, 2].map((axis) =>
      Math.floor(((places[n * 3 + axis] - min[axis]) / (max[axis] - min[axis] || 1)) * divisions),
    )
    const group = groups.get(`${cell}`)
    if (group) group.push(n)
    else groups.set(`${cell}`, [n])
  }
  return [...groups.values()]
}

/** Whether all that is repeated stands upright, and its numbers lie side by side. What says more would lose that. */
function isPlain({ accessors, bufferViews, buffers, meshes, nodes }: Description): boolean {
  let corners = 0
  const isReadable = (accessor = -1) => {
    const { bufferView = -1, componentType, sparse } = accessors[accessor] ?? {}
    const view = bufferViews[bufferView]
    return view && view.byteStride === undefined && !sparse && `${componentType}` in kinds
  }
  const isPlainNode = ({ mesh, extensions }: Description['nodes'][number]) => {
    const { attributes } = extensions?.[repeating] ?? {}
    if (!attributes) return true
    const { TRANSLATION, SCALE = TRANSLATION } = attributes
    if (![TRANSLATION, SCALE].every(isReadable) || !hasOnly(attributes, ['TRANSLATION', 'SCALE']))
      return false
    return meshes[mesh!].primitives.every((primitive) => {
      const { attributes, indices } = primitive
      corners += accessors[attributes.POSITION].count * accessors[TRANSLATION!].count
      return (
        hasOnly(primitive, ['attributes', 'indices', 'material']) &&
        [...Object.values(attributes), indices].every(isReadable)
      )
    })
  }
  return buffers.length === 1 && !buffers[0].uri && nodes.every(isPlainNode) && corners <= most
}

const hasOnly = (record: object, names: readonly string[]) =>
  Object.keys(record).every((name) => names.includes(name))
