/*
 * Drives the editing operations over a small test map by taps and drags, then compares the
 * overlays, the stored objects and the edits still offered as unfinished. A page that died is
 * played by a second session on the same data, whose operations share one file store with the
 * first. Drafts pass from page to page through that store, while written objects are read from the
 * data. Edits run in a fixed order: choose or appoint an object, or set a target, then set the
 * action, touch the map, and submit or cancel.
 */
import { beforeAll, expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { Action } from '../codes/Action'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { OVCollectorType } from '../codes/OVCollectorType'
import { plainField } from '../data/plainField'
import { newMap } from '../document/newMap'
import type { MapLayer } from '../document/types'
import { editorOf } from '../edit/Editor'
import { fieldPath, openTestMap } from '../edit/testMap'
import { webMercator } from '../geometry/crs'
import { geos } from '../geometry/geos'
import { createSession } from '../session/createSession'
import { signs } from '../symbols/signs'
import { createEditingOperations } from './editing'
import { createOCollector } from './OCollector'

beforeAll(geos)

/**
 * Ids follow the order of the list from 1, so id 2 lies at longitude 0.001 and id 3 at 0.002.
 */
const trees = {
  name: 'Trees',
  type: DatasetType.POINT,
  objects: [0, 0.001, 0.002].map((x) => ({ type: 'Point' as const, coordinates: [x, 0] })),
}

test('a tool that showed objects of its own gives the selection back when it closes', async () => {
  const map = await openTestMap([trees])
  const editing = createEditingOperations(map.session)
  await editing.selectObjs([{ layerPath: 'Trees@Field', ids: [1, 3] }])
  // The selection isn't empty here, so ids 1 and 3 are remembered as what was last cleared; the
  // later `selectObj` depends on that.
  await editing.clearSelection()
  expect(map.overlays.has('selection')).toBe(false)
  // -16777216 is 0xFF000000 as a signed number: the top byte, alpha, is 255 and the three colour
  // bytes are 0, hence #000000 below.
  const style = '{"MarkerSize":10,"PointColor":-16777216}'
  const places = await editing.setTrackingLayer([{ layerPath: 'Trees@Field', ids: [2], style }], true)
  expect(places).toEqual([{ x: 0.001, y: 0 }])
  expect(map.overlays.get('tracking')).toMatchObject([{ style: { marker: { size: 10, color: '#000000' } } }])
  await editing.clearTrackingLayer()
  // Nothing is selected in the layer now, so the ids come from the remembered selection. True
  // means that there were some.
  expect(await editing.selectObj('Trees@Field')).toBe(true)
  // The selection overlay may follow later than the answer of `selectObj`.
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect([map.overlays.has('tracking'), map.overlays.get('selection')?.length]).toEqual([false, 2])
})

test('a selected point is still seen, in a frame with room for its symbol', async () => {
  const map = await openTestMap([trees])
  const marker = { symbol: 0, size: 12, color: '#00FF00', angle: 0, opacity: 1 }
  // Layers of other kinds pass unchanged, as the marker belongs to a vector style.
  const grown = (layer: MapLayer) =>
    layer.kind === 'vector' ? { ...layer, style: { ...layer.style, marker } } : layer
  map.session.change((document) => ({ ...document, layers: document.layers.map(grown) }))
  await createEditingOperations(map.session).selectObjs([{ layerPath: 'Trees@Field', ids: [2] }])
  await expect.poll(() => map.overlays.get('selection')).toHaveLength(1)
  const { symbol, size } = map.overlays.get('selection')![0]!.style!.marker!
  // The frame has to be larger than the 12 of the layer's own marker, or it would hide behind the
  // symbol.
  expect([signs.has(symbol), size > marker.size]).toEqual([true, true])
})

test('objects are found by longitude and latitude whatever the system of the map', async () => {
  const map = await openTestMap([trees])
  // In Web Mercator 0.002 degrees are about 222.6 map units, so an answer that wasn't turned back
  // into degrees would miss by far.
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
  // No `appointEditGeometry` comes before this: the object tapped under SELECT has to become the
  // edited one.
  await editing.setAction(Action.VERTEXEDIT)
  await map.drag([0.002, 0], [0.002, 0.005])
  expect(await editing.submit()).toBe(true)
  expect((await map.objects('Trees'))[2].geometry?.coordinates).toEqual([0.002, 0.005])
})

test('an edit that nobody finished is there after the page has died, and is written once', async () => {
  const parcel = {
    type: 'Polygon' as const,
    coordinates: [
      [
        [0, 0],
        [0.01, 0],
        [0.01, 0.01],
        [0, 0.01],
        [0, 0],
      ],
    ],
  }
  const map = await openTestMap([{ name: 'Parcels', type: DatasetType.REGION, objects: [parcel] }])
  // One store for all pages of the test. With a store each, a restarted page would find no drafts.
  const files = new DeviceFiles(memoryStore())
  // The new session shares the data but shows another map, so an edit can't be found through the
  // map that it was begun on.
  const restart = () => {
    const session = createSession(map.session.data)
    session.replace(newMap('Another'))
    return createEditingOperations(session, files)
  }
  const editing = createEditingOperations(map.session, files)
  await editing.appointEditGeometry(1, 'Parcels@Field')
  await editing.setAction(Action.SPLIT_BY_LINE)
  // The line enters below the southern edge and leaves above the northern one, cutting the square
  // into parts 0.004 and 0.006 wide.
  await map.tap([0.004, -0.001], [0.004, 0.011])

  const [edit, ...others] = await restart().getUnfinishedEdits()
  expect([edit.dataset, others]).toEqual(['Parcels', []])
  const again = restart()
  expect(await again.resumeEdit(edit.id)).toMatchObject({ id: 1, layerInfo: { path: 'Parcels@Field' } })
  // Resuming makes the edit pending and writes nothing; the second parcel comes with `submit`.
  expect(await map.objects('Parcels')).toHaveLength(1)
  expect(await again.submit()).toBe(true)
  expect(await map.objects('Parcels')).toHaveLength(2)
  expect(await restart().getUnfinishedEdits()).toEqual([])
})

test('a locked dataset takes nothing new and lets nobody begin an edit; what was begun before waits for it', async () => {
  const { session, tap, objects } = await openTestMap([trees])
  const { data, history } = session
  const ref = { path: fieldPath, dataset: 'Trees' }
  const files = new DeviceFiles(memoryStore()) as unknown as FileService
  const editing = createEditingOperations(session, files)
  // The position receiver is empty. A start that got as far as calling it would fail under another
  // name than ReadOnly.
  const collector = createOCollector(session, { files, position: {} as never })
  const editor = editorOf(session)
  // This removal is written at once and becomes the older of the two history steps that are undone
  // at the end.
  await editor.remove('Trees@Field', [3])
  editor.target = 'Trees@Field'
  await editing.setAction(Action.CREATEPOINT)
  await tap([0.005, 0])

  await data.setReadOnly(ref, true)
  const refused = { name: 'ReadOnly' }
  await expect(editing.submit()).rejects.toMatchObject(refused)
  // While a drawing is pending, undo and redo step through its taps and write nothing, so the lock
  // doesn't stop them.
  await expect(history.undo()).resolves.toBe(true)
  await expect(history.redo()).resolves.toBe(true)
  await expect(editing.appointEditGeometry(1, 'Trees@Field')).rejects.toMatchObject(refused)
  await data.setReadOnly(ref, false)
  expect(await editing.submit()).toBe(true)

  await data.setReadOnly(ref, true)
  // The drawing is written by now, so undo would have to change the dataset itself.
  await expect(history.undo()).rejects.toMatchObject(refused)
  await collector.setDataset({ layerPath: 'Trees@Field' })
  await expect(collector.startCollect(OVCollectorType.POINT_GPS)).rejects.toMatchObject(refused)
  await data.setReadOnly(ref, false)
  // The first undo takes back the new point, the second the removal of tree 3. Had the refused
  // undo used up a step, the ids would differ.
  for (const _ of [1, 2]) await history.undo()
  expect((await objects('Trees')).map(({ id }) => id)).toEqual([1, 2, 3])
})

test('a drawing is on the device from its first tap until it is written', async () => {
  const fields = [plainField('floor', FieldType.TEXT)]
  const map = await openTestMap([{ name: 'Roads', type: DatasetType.LINE, fields }])
  const files = new DeviceFiles(memoryStore())
  const restart = () => {
    const session = createSession(map.session.data)
    session.replace(newMap('Another'))
    return createEditingOperations(session, files)
  }
  const editing = createEditingOperations(map.session, files)
  Object.assign(editorOf(map.session), { target: 'Roads@Field', values: { floor: 'F2' } })
  await editing.setAction(Action.CREATEPOLYLINE)
  await map.tap([0, 0])
  // One tap makes no line yet, but the draft has to be there already.
  expect(await restart().getUnfinishedEdits()).toMatchObject([{ dataset: 'Roads', isDrawing: true }])
  await map.tap([0.001, 0])

  const { apply } = map.session.data
  let left: unknown[] = []
  // Stands in for the write to see what a new page would be offered at that moment. The draft must
  // outlast a write that fails.
  map.session.data.apply = async () => {
    left = await restart().getUnfinishedEdits()
    throw new Error('No room')
  }
  await expect(editing.submit()).rejects.toThrow('No room')
  map.session.data.apply = apply
  expect(left).toHaveLength(1)
  await editing.cancel()
  expect(await editing.getUnfinishedEdits()).toEqual([])

  // CREATEPOLYLINE is still the action after the cancel, so these taps begin a new drawing.
  await map.tap([0, 0], [0.001, 0], [0.002, 0])
  // Takes back the third tap. The draft must keep that too: the line written later has two points.
  await editorOf(map.session).drawing?.steps.undo()
  map.session.replace(newMap('Another'))
  const again = restart()
  const [drawing, ...others] = await again.getUnfinishedEdits()
  expect(others).toEqual([])
  expect(await again.resumeEdit(drawing.id)).toMatchObject({ drawnOn: { path: 'Roads@Field' } })
  // Here the look comes after the data is written but before `submit` has ended. A draft still
  // offered then could be written twice.
  map.session.data.apply = async (...changes) => {
    const ids = await apply.apply(map.session.data, changes)
    left = await restart().getUnfinishedEdits()
    return ids
  }
  expect(await again.submit()).toBe(true)
  expect(left, 'offered by a page that follows one that died right behind the write').toEqual([])
  const line = [
    [0, 0],
    [0.001, 0],
  ]
  // The resumed session was never given values, so F2 has to come from the draft.
  expect(await map.objects('Roads')).toMatchObject([
    { geometry: { coordinates: line }, values: { floor: 'F2' } },
  ])
  expect(await restart().getUnfinishedEdits()).toEqual([])
})

test('an edit goes from the device when it is cancelled, and when its object was changed since', async () => {
  const map = await openTestMap([trees])
  const files = new DeviceFiles(memoryStore())
  const editing = createEditingOperations(map.session, files)
  const move = async () => {
    await editing.appointEditGeometry(1, 'Trees@Field')
    await editing.setAction(Action.MOVE_GEOMETRY)
    await map.drag([0, 0], [0, 0.005])
  }
  await move()
  await editing.cancel()
  expect(await editing.getUnfinishedEdits()).toEqual([])
  await move()
  // Unlike a cancel, another map leaves the pending edit on the device.
  map.session.replace(newMap('Another'))
  expect(await editing.getUnfinishedEdits()).toHaveLength(1)
  const [tree] = await map.objects('Trees')
  const path = map.session.path('Field')!
  const after = { ...tree, geometry: { type: 'Point' as const, coordinates: [1, 1] } }
  // Changes the object directly in the data, past the editor. The draft began from a tree at [0,
  // 0], which now lies at [1, 1].
  await map.session.data.apply(path, [{ dataset: 'Trees', id: 1, before: tree, after }])
  expect(await editing.getUnfinishedEdits()).toEqual([])
})

// Each row gives the southern latitude of the line and the centre expected afterwards. Only the
// last row has two different ends, from -0.03 to 0.01.
test.each([
  ['beside what covers the map', 0.005, [0, 0]],
  ['under it', -0.01, [0, -0.02]],
  ['partly under it, but too large for the rest', -0.03, [0, 0]],
])('an edited object %s is brought into view only when that helps', async (_, south, center) => {
  const line = {
    type: 'LineString' as const,
    coordinates: [
      [0, south],
      [0, south < -0.02 ? 0.01 : south],
    ],
  }
  const map = await openTestMap([{ name: 'Roads', type: DatasetType.LINE, objects: [line] }])
  const editing = createEditingOperations(map.session)
  await editing.appointEditGeometry(1, 'Roads@Field')
  // The lower 200 units count as covered, so an object that is moved ends 100 units above the
  // centre. In the second row these are 0.01 degrees: the line at -0.01 puts the centre at -0.02.
  await editing.uncoverEdited(0, 200)
  expect(map.session.view!.center()).toEqual(center.map((at) => expect.closeTo(at, 9)))
})
