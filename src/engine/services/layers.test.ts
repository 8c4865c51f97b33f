/*
 * Runs the layer operations against real data files in a memory store and a real session, without
 * a view on a screen. Each test starts from the same small datasource and reads the outcome from
 * the layer records, the document or the history. Together they fix what adding, sharing, moving
 * and removing layers does to names, order, undo steps, the saved state and the part of the map in
 * view.
 */
import { beforeEach, expect, test } from 'vitest'
import type { Http } from '@/platform/http'
import { DatasetType } from '../codes/DatasetType'
import { EngineType } from '../codes/EngineType'
import { DataFiles } from '../data/DataFiles'
import { memoryStore } from '../data/storage/memoryStore'
import { newMap } from '../document/newMap'
import { unknownSystem, wgs84 } from '../geometry/crs'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import { openDatasource } from '../workspace/openDatasource'
import { createLayerOperations } from './layers'
import { createTaggingOperations } from './tagging'

const path = '/Quorvi/User/Customer/Data/Datasource/Field.pqb'

let session: Session
let map: ReturnType<typeof createLayerOperations>

// Trees gets one point, Paths stays empty and Prices is a table without shapes; several tests rest
// on just that. The datasource is closed again, so that the operations have to open it by its
// alias themselves.
beforeEach(async () => {
  const data = new DataFiles(memoryStore())
  await data.createDatasource(path)
  await data.openDatasource(path)
  for (const [name, type] of [
    ['Trees', 1],
    ['Paths', 3],
    ['Prices', 0],
  ] as const)
    await data.createDataset(path, { name, type, crs: wgs84 })
  const geometry = { type: 'Point' as const, coordinates: [8, 50] }
  await data.append({ path, dataset: 'Trees' }, [{ geometry, values: {} }])
  await data.closeDatasource(path)
  session = createSession(data)
  map = createLayerOperations(session)
})

/**
 * Without a type this lists only the top level, from top to bottom; with one it also looks inside
 * groups.
 */
const names = async (type?: number) => (await map.getLayersByType(type)).map(({ name }) => name)

test('datasets become layers by name, from a file that nobody opened before', async () => {
  const added = await map.addLayers(['Trees', 'Paths'], 'Field')
  expect(added.map(({ layerName, description }) => [layerName, description])).toEqual([
    ['Trees@Field', 'NULL'],
    ['Paths@Field', 'NULL'],
  ])
  expect(await map.getLayersByType()).toMatchObject([
    {
      name: 'Trees@Field',
      path: 'Trees@Field',
      type: 1,
      themeType: 0,
      datasetName: 'Trees',
      datasourceAlias: 'Field',
    },
    {
      name: 'Paths@Field',
      type: 3,
      isVisible: true,
      isEditable: false,
      isSelectable: true,
      isSnapable: true,
    },
  ])
  expect(await names(DatasetType.LINE)).toEqual(['Paths@Field'])
  // Every name is checked before the first layer is added. Paths alone would do, but Prices makes
  // the whole call fail, and the map still has two layers.
  await expect(map.addLayers(['Paths', 'Prices'], 'Field')).rejects.toThrow('without shapes')
  expect(await names()).toHaveLength(2)
  await expect(map.addLayers(['Gone'], 'Field')).rejects.toThrow('no dataset Gone')
  // The datasource has three datasets, so index 7 finds none: that is answered with false, not
  // with an error.
  expect(await map.addLayer('Field', 7)).toBe(false)
})

// Trees lie at 8° east and 50° north, which is 890556, 6446276 in the metres of the new map. Plan
// has an unknown system, so its own numbers become the centre, and the layer of marks is gone from
// the list.
test.each([
  ['Trees', [890556, 6446276], ['Default_Tagging@Label_anna#', 'Trees@Field']],
  ['Plan', [500_000, 5_500_000], ['Plan@Field']],
])('the first data, %s, come into view though marks are shown already', async (name, center, layers) => {
  await session.openDatasource('Field')
  const plan = { name: 'Plan', type: DatasetType.POINT, crs: unknownSystem }
  const geometry = { type: 'Point' as const, coordinates: [500_000, 5_500_000] }
  await session.data.createDataset(path, plan, [{ geometry, values: {} }])
  session.replace(newMap())
  // The marks make the map one that already has a layer, though none with data to look at. The
  // data added next must still move the view.
  await createTaggingOperations(session).newTaggingDataset('Default_Tagging', 'anna')
  await map.addLayers([name], 'Field')
  expect(session.document?.view.center.map(Math.round)).toEqual(center)
  expect(await names()).toEqual(layers)
})

test('flags, limits, captions and styles are steps; the tap that makes a layer editable is none', async () => {
  await map.addLayers(['Trees'], 'Field')
  session.markSaved('')
  const steps = session.history.count
  expect(await map.setLayerEditable('Trees@Field', true)).toBe(true)
  // Checked before the other setters run, because each of those makes a step and would hide one
  // made by mistake here.
  expect([session.modified, session.history.count]).toEqual([false, steps])
  expect(await map.setLayerVisible('Trees@Field', false)).toBe(true)
  expect(await map.setMinVisibleScale('Trees@Field', 25000)).toBe(true)
  expect(await map.renameLayer('Trees@Field', 'Old trees')).toBe(true)
  expect(await map.setLayerStyle('Trees@Field', '{"MarkerSize":7}')).toBe(true)
  // Four steps: visibility, smallest scale, caption and style.
  expect(session.history.count).toBe(steps + 4)
  expect(await map.getMinVisibleScale('Trees@Field')).toBe(25000)
  expect((await map.getLayersByType())[0]).toMatchObject({
    caption: 'Old trees',
    isVisible: false,
    isEditable: true,
  })
  // NaN fails every comparison, so the limit is tested as "not within the range"; a test for being
  // below zero would let it through.
  await expect(map.setMaxVisibleScale('Trees@Field', Number.NaN)).rejects.toThrow('number')
  await expect(map.setLayerVisible('Gone@Field', true)).rejects.toThrow('no layer')
})

test('a hidden layer that shows for what comes into it is a reason to save, and no undo hides it again', async () => {
  await map.addLayers(['Trees'], 'Field')
  const { history } = session
  // Taken before the layer is hidden. That the count is the same after showLayer means that the
  // hiding is no longer a step to go back to.
  const { count } = history
  await map.setLayerVisible('Trees@Field', false)
  session.markSaved('')
  await map.showLayer('Trees@Field')
  expect([session.modified, history.count]).toEqual([true, count])
  await map.renameLayer('Trees@Field', 'Old trees')
  // Takes back the caption only. The layer stays visible, although it was hidden before it was
  // renamed.
  await history.undo()
  expect(session.document?.layers).toMatchObject([{ caption: 'Trees@Field', visible: true }])
})

test('a layer shared as text comes back beside the first, also before its data are there', async () => {
  await map.addLayers(['Trees'], 'Field')
  await map.setLayerStyle('Trees@Field', '{"MarkerSize":7}')
  await map.setLayerVisible('Trees@Field', false)
  const text = await map.getLayerAsXML('Trees@Field')
  // The text was made from a hidden layer, but whoever inserts it sees it. Its name is taken
  // already, so it becomes Trees#1@Field.
  expect(await map.insertXMLLayer(0, text)).toBe(true)
  expect(await names()).toEqual(['Trees#1@Field', 'Trees@Field'])
  expect(session.document?.layers[0]).toMatchObject({ visible: true, style: { marker: { size: 7 } } })
  expect(await map.getXMLLayerData(text)).toEqual({ alias: 'Field', dataset: 'Trees' })
  // The data given here replace those named in the text, while the layer's name still comes from
  // the text: Trees#2, though it shows Paths.
  await map.insertXMLLayer(0, text, { alias: 'Field', dataset: 'Paths' })
  expect(session.document?.layers[0]).toMatchObject({ name: 'Trees#2@Field', dataset: 'Paths' })

  session.replace(newMap())
  // There is no datasource Later. The layer is inserted all the same, linked to the path where
  // such a file would lie among the account's data.
  expect(await map.insertXMLLayer(0, text.replaceAll('Field', 'Later'))).toBe(true)
  expect(session.document?.datasources).toEqual([
    { alias: 'Later', server: path.replace('Field', 'Later'), engineType: 219 },
  ])
  await expect(map.insertXMLLayer(0, '<map/>')).rejects.toThrow('not a <layer>')
})

test("what comes in lies below the user's marks and plot symbols, and pictures below all that came with them", async () => {
  await session.openDatasource('Field')
  const bounds = { left: 8, bottom: 50, right: 9, top: 51 }
  const photo = { name: 'Photo', type: DatasetType.IMAGE, crs: wgs84, bounds, width: 1, height: 1, bands: 3 }
  await session.data.createRaster(path, photo)
  await session.data.createRaster(path, { ...photo, name: 'Heights', type: DatasetType.GRID, bands: 1 })
  session.replace(newMap())
  await createTaggingOperations(session).newTaggingDataset('Default_Tagging', 'anna')
  const order = async () => (await names()).map((name) => name.replace(/@.*/, '')).join(' ')

  // The names are given in the reverse of the order expected, so it is the kinds that decide:
  // shapes, then pictures, then grids.
  await map.addLayers(['Heights', 'Photo', 'Trees'], 'Field')
  expect(await order()).toBe('Default_Tagging Trees Photo Heights')
  // With Trees named as a companion the picture goes below it. The next call names none, so
  // Photo#2 comes to lie above Trees, just below the marks.
  await map.addLayers(['Photo'], 'Field', ['Trees@Field'])
  expect(await order()).toBe('Default_Tagging Trees Photo#1 Photo Heights')
  await map.addLayers(['Photo'], 'Field')
  await map.insertXMLLayer(0, await map.getLayerAsXML('Trees@Field'))
  expect(await order()).toBe('Default_Tagging Trees#1 Photo#2 Trees Photo#1 Photo Heights')
  // Takes back the inserted layer, which also frees the name Trees#1 for the Trees added further
  // down.
  await session.history.undo()
  expect(await order()).toBe('Default_Tagging Photo#2 Trees Photo#1 Photo Heights')

  await session.data.createDataset(path, { name: 'PlotEdit_Drill', type: DatasetType.CAD, crs: wgs84 })
  await map.addLayers(['PlotEdit_Drill'], 'Field')
  await map.addLayers(['Trees'], 'Field')
  expect(await order()).toBe('Default_Tagging PlotEdit_Drill Trees#1 Photo#2 Trees Photo#1 Photo Heights')
  // The user's own order holds: once Trees#1 is above the plot symbols, what comes next goes on
  // top of it and no longer beneath them.
  await map.moveToTop('Trees#1@Field')
  await map.addLayers(['Paths'], 'Field')
  expect(await order()).toBe(
    'Default_Tagging Paths Trees#1 PlotEdit_Drill Photo#2 Trees Photo#1 Photo Heights',
  )
})

test('removing the last layer of a datasource lets the map forget it', async () => {
  await map.addLayers(['Trees', 'Paths'], 'Field')
  expect(await map.removeLayer('Trees@Field')).toBe(true)
  // Paths still uses the datasource, so the link has to outlive the first removal.
  expect(session.document?.datasources).toHaveLength(1)
  expect(await map.removeLayer('Paths@Field')).toBe(true)
  expect(session.document?.datasources).toEqual([])
})

test('the full view of a layer shows all its objects, and there is none of an empty or deleted one', async () => {
  await map.addLayers(['Trees', 'Paths'], 'Field')
  // Moves the view away from the point first, else the centre found below could be left over from
  // adding the layer.
  session.change((document) => ({ ...document, view: { ...document.view, center: [0, 0] } }), {
    silent: true,
  })
  expect(await map.setLayerFullView('Paths@Field')).toBe(false)
  expect(await map.setLayerFullView('Trees@Field')).toBe(true)
  // The centre is in degrees, since no map was open before and Trees gave it their system. A
  // single point has no extent, so the scale can't follow from its size.
  expect(session.document?.view).toMatchObject({ center: [8, 50], scale: 5000 })
  await session.data.deleteDataset(path, 'Trees')
  // The layer is still in the map, but its data aren't: that counts as nothing to look at.
  expect(await map.setLayerFullView('Trees@Field')).toBe(false)
})

test('a map of islands on both sides of the edge of the world shows them, and not all the rest', async () => {
  // The points are 0.04 degrees apart across the edge. Counted on eastwards, the second lies at
  // 180.01, and the middle of 179.97 and 180.01 is 179.99. Plain smallest and largest longitudes
  // would span almost the whole world.
  const points = [
    [179.97, -17],
    [-179.99, -16.98],
  ]
  const features = points.map((coordinates) => ({
    geometry: { type: 'Point' as const, coordinates },
    values: {},
  }))
  await session.openDatasource('Field')
  const islands = { name: 'Islands', type: DatasetType.POINT, crs: wgs84 }
  await session.data.createDataset(path, islands, features)
  const link = { alias: 'Field', server: path, engineType: EngineType.PQB }
  // Three ways to the same view: opening the dataset, adding it where no map is open, and the full
  // view of the layer added just before. The order matters, as the third needs the map of the
  // second.
  for (const look of [
    () => openDatasource(session, {} as Http, link, 'Islands', 'top'),
    () => {
      session.replace(null)
      return map.addLayers(['Islands'], 'Field')
    },
    () => map.setLayerFullView('Islands@Field'),
  ]) {
    await look()
    const { center, scale } = session.document!.view
    // A precision of -6 accepts what is less than 500000 away from 0, which a view of the whole
    // world would exceed by far.
    expect([center[0], scale]).toEqual([expect.closeTo(179.99, 2), expect.closeTo(0, -6)])
  }
})
