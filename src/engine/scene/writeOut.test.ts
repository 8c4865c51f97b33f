/*
 * Builds small binary glTF files in memory and checks what writeOut makes of them: one with a
 * plainly repeated mesh is read back number by number, and the others must give null. The
 * arguments of modelOf add what makes a file no longer plain. The first test follows the written
 * file's own references, from node to mesh, accessor, buffer view and bytes.
 */
import { expect, test } from 'vitest'
import { packModel } from './packModel'
import { writeOut } from './writeOut'

/** A triangle that stands in three places, two of them side by side and one of these twice as large. */
function modelOf({ place = {}, mesh = {} } = {}) {
  const corners = new Float32Array([0, 0, 0, 1, 0, 0, 0, 1, 0])
  // The first axis runs from 10 to 90 and is cut into 8 cells: 12 falls into floor(2 / 80 * 8) =
  // 0, as 10 does, while 90 gets 8 and stays alone.
  const places = new Float32Array([10, 0, 0, 12, 0, 0, 90, 0, 0])
  const scales = new Float32Array([1, 1, 1, 2, 2, 2, 1, 1, 1])
  // The buffer views follow this order. Three lists of 36 bytes and then 12 bytes of indices make
  // the offsets n * 36 and the total of 120 right.
  const parts = [corners, places, scales, new Uint32Array([0, 1, 2])]
  const repetition = { attributes: { TRANSLATION: 1, SCALE: 2, ...place } }
  const list = { componentType: 5126, type: 'VEC3', count: 3 }
  const description = {
    extensionsUsed: ['EXT_mesh_gpu_instancing'],
    nodes: [{ mesh: 0, extensions: { EXT_mesh_gpu_instancing: repetition } }],
    meshes: [{ primitives: [{ attributes: { POSITION: 0 }, indices: 3, ...mesh }] }],
    accessors: [
      ...[0, 1, 2].map((bufferView) => ({ ...list, bufferView })),
      { bufferView: 3, componentType: 5125, type: 'SCALAR', count: 3 },
    ],
    bufferViews: parts.map(({ byteLength }, n) => ({ buffer: 0, byteOffset: n * 36, byteLength })),
    buffers: [{ byteLength: 120 }],
  }
  return new Blob([packModel(description, parts)])
}

test('neighbours that share a mesh become one', async () => {
  const file = (await writeOut(modelOf()))!
  const length = new DataView(file.buffer).getUint32(12, true)
  const model = JSON.parse(new TextDecoder().decode(file.subarray(20, 20 + length)))
  const numbers = (accessor: number, Kind: typeof Float32Array | typeof Uint32Array) => {
    const { byteOffset, byteLength } = model.bufferViews[model.accessors[accessor].bufferView]
    // The 28 are the file's header of 12 bytes and two chunk headers of 8 each.
    const start = 28 + length + byteOffset
    return [...new Kind(file.slice(start, start + byteLength).buffer)]
  }
  const [{ attributes, indices }, alone] = model.meshes[model.nodes[0].mesh].primitives
  // The second copy is scaled before it is moved, so its corner at 1 comes to 1 * 2 + 12 = 14.
  const pair = [10, 0, 0, 11, 0, 0, 10, 1, 0, 12, 0, 0, 14, 0, 0, 12, 2, 0]
  expect(numbers(attributes.POSITION, Float32Array)).toEqual(pair)
  expect(numbers(indices, Uint32Array)).toEqual([0, 1, 2, 3, 4, 5])
  expect(model.accessors[attributes.POSITION]).toMatchObject({ count: 6, min: [10, 0, 0], max: [14, 2, 0] })
  expect(numbers(alone.attributes.POSITION, Float32Array)).toEqual([90, 0, 0, 91, 0, 0, 90, 1, 0])
})

test.each([
  ['lies turned', modelOf({ place: { ROTATION: 2 } })],
  ['tells more of each place', modelOf({ place: { _FEATURE_ID_0: 2 } })],
  ['is compressed', modelOf({ mesh: { extensions: { KHR_draco_mesh_compression: {} } } })],
  ['is no binary glTF', new Blob(['{ "asset": { "version": "2.0" } }'])],
])('what %s stays as it is', async (_, file) => {
  expect(await writeOut(file)).toBeNull()
})
