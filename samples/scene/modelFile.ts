/*
 * Lays out coloured triangle meshes as glTF: a JSON description and the binary pieces it points
 * into, which `packModel` joins. The inner `add` appends an array to the shared buffer and answers
 * the index of its accessor, by which nodes and meshes refer to it. Node and mesh of a part have
 * the same index, as both come from the same list.
 */
import { packModel } from '@/engine/scene/packModel'
import { reach } from '@/engine/scene/reach'
import type { Mesh } from './Mesh'

/** A mesh, and where it stands again and again: metres east, up and south, and the size there. */
export interface ModelPart {
  mesh: Mesh
  places?: [east: number, up: number, south: number, size: number][]
}

/** Meshes as one binary glTF file. What stands in many places is kept once. */
export function modelFile(parts: ModelPart[]): Uint8Array {
  const accessors: object[] = []
  const views: object[] = []
  const pieces: Uint8Array[] = []
  // Bytes gathered so far, and so the offset of the next piece. It grows in step with `pieces`.
  let length = 0
  const add = (data: Float32Array | Uint8Array | Uint16Array | Uint32Array, type: string, more = {}) => {
    const componentType = { Float32Array: 5126, Uint8Array: 5121, Uint16Array: 5123, Uint32Array: 5125 }[
      data.constructor.name
    ]
    const parts = { SCALAR: 1, VEC3: 3, VEC4: 4 }[type]!
    // Pads to four bytes, so that the next array starts where glTF lets its numbers start. Three
    // 16-bit indices take 6 bytes and fill 8, while the view still states 6.
    const bytes = new Uint8Array(Math.ceil(data.byteLength / 4) * 4)
    bytes.set(new Uint8Array(data.buffer, data.byteOffset, data.byteLength))
    views.push({ buffer: 0, byteOffset: length, byteLength: data.byteLength })
    pieces.push(bytes)
    length += bytes.length
    return (
      accessors.push({
        bufferView: views.length - 1,
        componentType,
        type,
        count: data.length / parts,
        ...more,
      }) - 1
    )
  }
  const nodes = parts.map(({ places }, mesh) => {
    // Without places the mesh is drawn once, at the origin of the model.
    if (!places) return { mesh }
    const translations = new Float32Array(places.flatMap((place) => place.slice(0, 3)))
    const scales = new Float32Array(places.flatMap(([, , , size]) => [size, size, size]))
    const attributes = {
      TRANSLATION: add(translations, 'VEC3', reach(translations)),
      SCALE: add(scales, 'VEC3'),
    }
    return { mesh, extensions: { EXT_mesh_gpu_instancing: { attributes } } }
  })
  const meshes = parts.map(({ mesh: { positions, colors, indices } }) => {
    const places = new Float32Array(positions)
    const attributes = {
      POSITION: add(places, 'VEC3', reach(places)),
      COLOR_0: add(new Uint8Array(colors), 'VEC4', { normalized: true }),
    }
    // There are three numbers to a vertex. Up to 65,535 vertices the highest index is 65,534,
    // which fits 16 bits; glTF keeps 65,535 itself free, so one vertex more needs 32 bits.
    const corners = positions.length / 3 < 65_536 ? new Uint16Array(indices) : new Uint32Array(indices)
    return { primitives: [{ attributes, indices: add(corners, 'SCALAR'), material: 0 }] }
  })
  // Instancing is required, since a viewer that ignored it would draw a repeated mesh just once.
  // The unlit material is merely used: without it the file can still be shown.
  const isRepeated = parts.some(({ places }) => places)
  const extensions = ['KHR_materials_unlit', ...(isRepeated ? ['EXT_mesh_gpu_instancing'] : [])]
  return packModel(
    {
      asset: { version: '2.0' },
      extensionsUsed: extensions,
      ...(isRepeated && { extensionsRequired: ['EXT_mesh_gpu_instancing'] }),
      ...{ scene: 0, scenes: [{ nodes: nodes.map((_, n) => n) }], nodes, meshes, accessors },
      materials: [{ doubleSided: true, extensions: { KHR_materials_unlit: {} } }],
      bufferViews: views,
      buffers: [{ byteLength: length }],
    },
    pieces,
  )
}
