import { expect, test } from 'vitest'
import { Action } from '../codes/Action'
import { DatasetType } from '../codes/DatasetType'
import { openTestMap } from '../edit/testMap'
import { webMercator } from '../geometry/crs'
import { createEditingOperations } from './editing'

const trees = {
  name: 'Trees',
  type: DatasetType.POINT,
  objects: [0, 0.001, 0.002].map((x) => ({ type: 'Point' as const, coordinates: [x, 0] })),
}

test('a tool that showed objects of its own gives the selection back when it closes', async () => {
  const map = await openTestMap([trees])
  const editing = createEditingOperations(map.session)
  await editing.selectObjs([{ layerPath: 'Trees@Field', ids: [1, 3] }])
  await editing.clearSelection()
  expect(map.overlays.has('selection')).toBe(false)
  const style = '{"MarkerSize":10,"PointColor":-16777216}'
  const places = await editing.setTrackingLayer([{ layerPath: 'Trees@Field', ids: [2], style }], true)
  expect(places).toEqual([{ x: 0.001, y: 0 }])
  expect(map.overlays.get('tracking')).toMatchObject([{ style: { marker: { size: 10, color: '#000000' } } }])
  await editing.clearTrackingLayer()
  expect(await editing.selectObj('Trees@Field')).toBe(true)
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect([map.overlays.has('tracking'), map.overlays.get('selection')?.length]).toEqual([false, 2])
})

test('objects are found by longitude and latitude whatever the system of the map', async () => {
  const map = await openTestMap([trees])
  map.session.change((document) => ({ ...document, crs: webMercator }))
  const editing = createEditingOperations(map.session)
  const [place] = await editing.setTrackingLayer([{ layerPath: 'Trees@Field', ids: [3] }], true)
  expect(place.x).toBeCloseTo(0.002, 12)
})

test('what is selected can be edited without being appointed', async () => {
  const map = await openTestMap([trees])
  const editing = createEditingOperations(map.session)
  await editing.setAction(Action.SELECT)
  await map.tap([0.002, 0])
  await editing.setAction(Action.VERTEXEDIT)
  await map.drag([0.002, 0], [0.002, 0.005])
  expect(await editing.submit()).toBe(true)
  expect((await map.objects('Trees'))[2].geometry?.coordinates).toEqual([0.002, 0.005])
})
