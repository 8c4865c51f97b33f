/*
 * Packs a small glTF file in memory, reads it with `readTable`, and checks how the model is
 * placed, scaled and sorted into parts.
 */
import { Box3, Vector3 } from 'three'
import { expect, test } from 'vitest'
import { packModel } from '@/engine/scene/packModel'
import { readTable } from './readTable'

/** Triangles of 10 by 10 m, each moved by so much, under these names. */
function modelOf(places: Record<string, [number, number, number]>): ArrayBuffer {
  // All nodes share this one triangle as mesh 0 and differ only in name and translation.
  const corners = new Float32Array([0, 0, 0, 10, 0, 0, 0, 0, 10])
  const nodes = Object.entries(places).map(([name, translation]) => ({ name, translation, mesh: 0 }))
  const description = {
    asset: { version: '2.0' },
    scene: 0,
    scenes: [{ nodes: nodes.map((_, n) => n) }],
    nodes,
    meshes: [{ primitives: [{ attributes: { POSITION: 0 } }] }],
    accessors: [
      { bufferView: 0, componentType: 5126, type: 'VEC3', count: 3, min: [0, 0, 0], max: [10, 0, 10] },
    ],
    bufferViews: [{ buffer: 0, byteOffset: 0, byteLength: corners.byteLength }],
    buffers: [{ byteLength: corners.byteLength }],
  }
  return packModel(description, [corners]).buffer
}

test('a model stands on the ground before the device, and its parts are found by their names', async () => {
  // Together the triangles span x from 300 to 400 and z from 0 to 100, so the scale is 1.1 / 100.
  // The building's origin at z 90 lies 40 m from the middle, which gives 0.44.
  const { table, parts } = await readTable(
    modelOf({ Plate: [300, 50, 0], Building_1: [300, 50, 90], tourLine: [390, 80, 0] }),
  )
  table.updateMatrixWorld(true)
  const { min, max } = new Box3().setFromObject(table)
  expect(min.y).toBeCloseTo(0)
  expect(max.x - min.x).toBeCloseTo(1.1)
  expect(min.x + max.x).toBeCloseTo(0)
  // `Plate` fits none of the names and stays in the scene, so it counts for no part.
  const counts = Object.entries(parts).map(([name, { children }]) => [name, children.length])
  expect(counts).toEqual([
    ['building', 1],
    ['route', 1],
    ['marker', 0],
  ])
  // It is where it was among the others.
  expect(parts.building.children[0]!.getWorldPosition(new Vector3()).z).toBeCloseTo(0.44)
})
