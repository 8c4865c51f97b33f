/*
 * Follows two shapes that the simple geometry types cannot fully express, an arc and a mixed
 * collection, through storing, drawing, editing and undoing. They are appended with their original
 * bytes beside the decoded geometry. The steps build on each other: every change names the state
 * read before it, so their order matters.
 */
import { expect, test } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { wgs84 } from '../geometry/crs'
import type { Geometry } from '../geometry/types'
import { DataFiles } from './DataFiles'
import { decodeGeometry } from './geopackage/geometryBlob'
import { plainField } from './plainField'
import { memoryStore } from './storage/memoryStore'
import type { Feature } from './types'

const path = '/Site.pqb'
const ref = { path, dataset: 'Odd' }
/**
 * Two hex digits make one byte; an odd digit at the end would be dropped without notice.
 */
const bytes = (hex: string) => Uint8Array.from(hex.match(/../g)!, (pair) => Number.parseInt(pair, 16))
const arcWkb =
  '01080000000300000000000000000000000000000000000000000000000000F03F000000000000F03F00000000000000400000000000000000'
/** A half circle from (0, 0) over (1, 1) to (2, 0). */
const arc = bytes(`47500001E6100000${arcWkb}`)
/** The area under it, together with the point (9, 9). */
const collection = bytes(
  `47500001E6100000010700000002000000010A00000001000000010900000002000000${arcWkb}` +
    '0102000000020000000000000000000040000000000000000000000000000000000000000000000000' +
    '010100000000000000000022400000000000002240',
)

test("other programs' curves and collections are drawn, and never lost by an edit", async () => {
  const data = new DataFiles(memoryStore(new Map()))
  await data.createDatasource(path)
  await data.openDatasource(path)
  const fields = [plainField('NAME', FieldType.TEXT)]
  await data.createDataset(path, { name: ref.dataset, type: DatasetType.CAD, crs: wgs84, fields })
  const odd = [arc, collection].map((original) => ({
    geometry: decodeGeometry(original),
    original,
    values: {},
  }))
  await data.append(ref, odd)
  const all = { left: -1, bottom: -1, right: 10, top: 10 }
  // The collection has id 2 and comes back as two shapes, its area and its point, which is why
  // that id appears twice.
  const { ids, shapes, coordinates } = await data.view(ref, { bounds: all, crs: wgs84, pixel: 0.01 })
  expect([[...ids], [...shapes]]).toEqual([
    [1, 2, 2],
    [1, 2, 0],
  ])
  // Coordinates lie flat as x, y, x, y, so odd places hold y. The arc reaches no higher than 1; a
  // 9 can only come from the collection's point.
  expect(coordinates.filter((_, i) => i % 2 === 1).reduce((a, b) => Math.max(a, b))).toBe(9)

  // A null `before` adds the object and a null `after` removes it, so the id is taken from
  // whichever side is there.
  const change = (before: Feature | null, after: Feature | null) =>
    data.apply(path, [{ dataset: ref.dataset, id: (before ?? after)!.id, before, after }])
  const read = async (id: number) => (await data.features(ref, [id]))[0]!
  const mixed = await read(2)
  // Only a value changes here, and the geometry must come back just as it was read.
  await change(mixed, { ...mixed, values: { NAME: 'kept' } })
  const renamed = await read(2)
  expect(renamed).toEqual({ ...mixed, values: { NAME: 'kept' } })
  const moved: Geometry = { type: 'Point', coordinates: [5, 5] }
  // A collection does not let its geometry be replaced by a simple one, whereas the arc below
  // does.
  await expect(change(renamed, { ...renamed, geometry: moved })).rejects.toMatchObject({ name: 'WrongKind' })
  await change(renamed, null)
  // Undoing the removal must restore the object under its old id 2, with its geometry and its
  // name.
  await change(null, renamed)
  expect(await read(2)).toEqual(renamed)

  const curve = await read(1)
  // The index serves as x, which gives the points (0, 0), (1, 1) and (2, 5).
  const line: Geometry = { type: 'LineString', coordinates: [0, 1, 5].map((y, x) => [x, y]) }
  await change(curve, { ...curve, geometry: line })
  const changed = await read(1)
  expect(changed).toEqual({ id: 1, geometry: line, values: { NAME: null } })
  // Swapping the two sides undoes the edit, and the arc must return as first read, not as the line
  // that replaced it.
  await change(changed, curve)
  expect(await read(1)).toEqual(curve)
  await data.closeDatasource(path)
})
