/*
 * Runs the datasource service against stores held in memory and checks what callers get back,
 * together with what changes in the session, the open map and the shared files. Before each test a
 * new session gets the datasource "Site" with an empty point dataset "Wells", and the tests build
 * on that. Datasets are reached either through the service, by alias or path, or directly through
 * `session.data`, which lets a test put in objects or read them back without the service. Files
 * written through `files` lie in one store that the tests share, while the datasets start afresh
 * each time.
 */
import { beforeEach, expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles, files } from '@/platform/files/files'
import { memoryStore as fileStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { DatasetType } from '../codes/DatasetType'
import { EngineType } from '../codes/EngineType'
import { FieldType } from '../codes/FieldType'
import { DataFiles } from '../data/DataFiles'
import { plainField } from '../data/plainField'
import { memoryStore } from '../data/storage/memoryStore'
import { newLayer } from '../document/newLayer'
import { newMap } from '../document/newMap'
import { editorOf } from '../edit/Editor'
import { buildNetwork } from '../roads/buildNetwork'
import { packNetwork } from '../roads/Network'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import { addDatasetLayer } from '../workspace/addLayer'
import { createODatasource } from './ODatasource'

const deviceFiles = new DeviceFiles(fileStore())
// The cast stands in for a real worker channel: whatever service is asked for, the same
// `deviceFiles` comes back. It is attached once for the whole run, so files from one test are
// still there in the next, and tests that write them use different names.
attachFiles({ service: () => deviceFiles, end: () => {} } as unknown as Channel)

const folder = '/Quorvi/User/Customer/Data/Datasource'
const site = { alias: 'Site', server: `${folder}/Site.pqb`, engineType: EngineType.PQB }

let session: Session
let service: ReturnType<typeof createODatasource>

// The new `memoryStore` is what lets `createDatasource` run before each test, since a path that is
// already taken is rejected with "Exists". The datasource has to be open under its alias before a
// dataset can be created by naming "Site".
beforeEach(async () => {
  session = createSession(new DataFiles(memoryStore()))
  service = createODatasource(session)
  await service.createDatasource(site)
  await service.openDatasource(site)
  await service.createDataset('Site', 'Wells', DatasetType.POINT)
})

test('a road network goes with the dataset that shows it, or with its datasource', async () => {
  const network = buildNetwork({
    lines: [
      {
        positions: [
          [10, 50],
          [10.01, 50],
        ],
      },
    ],
  })
  // One network is packed three times, and only `about` differs. That is where a network names the
  // datasource and dataset it belongs to. "Lanes" gets a network but no dataset of that name.
  for (const dataset of ['Roads', 'Paths', 'Lanes'])
    await files.write(
      `${folder}/${dataset}.onm`,
      packNetwork({ ...network, about: { ...network.about, datasource: 'Site', dataset } }),
    )
  const left = async () =>
    (await files.list(folder)).flatMap(({ name }) => (name.endsWith('.onm') ? [name] : []))
  await service.createDataset('Site', 'Roads', DatasetType.LINE)
  await service.createDataset('Site', 'Paths', DatasetType.LINE)
  await service.deleteDataset('Site', 'Roads')
  await service.removeDatasetByName('Site', 'Paths')
  // Both ways of removing a dataset take its network along, so Roads.onm and Paths.onm are gone.
  // Lanes.onm belongs to neither and stays until the datasource itself is deleted.
  expect(await left()).toEqual(['Lanes.onm'])
  await service.deleteDatasource(site.server)
  expect(await left()).toEqual([])
})

test('a deleted dataset takes its layer out of the open map, and no undo brings that back or reaches into a new one', async () => {
  await service.createDataset('Site', 'Roads', DatasetType.LINE)
  session.replace(newMap('Demo'))
  for (const dataset of ['Wells', 'Roads'])
    addDatasetLayer(session, site, await session.data.dataset({ path: site.server, dataset }))
  const well = { geometry: null, values: {} }
  // This edit goes into the undo history, and it concerns the dataset that is deleted next.
  await editorOf(session).add('Wells@Site', well)
  await service.deleteDataset('Site', 'Wells')
  const shown = () => session.document!.layers.map(({ name }) => name)
  expect(shown()).toEqual(['Roads@Site'])
  await service.createDataset('Site', 'Wells', DatasetType.POINT)
  const wells = { path: site.server, dataset: 'Wells' }
  // Appended straight to the data, so the new "Wells" has one object. If an undo still reached the
  // earlier edit by the dataset's name, the count would fall from 1 to 0.
  await session.data.append(wells, [well])
  await session.history.undo()
  expect(await session.data.dataset(wells)).toMatchObject({ count: 1 })
  expect(shown()).toEqual(['Roads@Site'])
  // Before "Roads" was added the map held just the "Wells" layer. Going back to that point must
  // give an empty map, because the dataset behind that layer was deleted.
  await session.history.undo()
  expect(shown()).toEqual([])
})

test('datasets are listed in the shape that each caller reads', async () => {
  // The type is written as the number 1 and not as `DatasetType.POINT`, so the test also holds the
  // plain value that callers receive.
  const wells = { datasetName: 'Wells', datasetType: 1, datasourceName: 'Site', description: '' }
  expect(await service.getDatasources()).toEqual([site])
  expect(await service.getDatasetsByDatasource({ alias: 'Site' })).toEqual({ list: [wells] })
  const coordParams = {
    coordName: 'WGS 84',
    coordUnit: 1001745329,
    geoDatumName: 'D_WGS_1984',
    geoSpheroid: 'WGS 84',
    priCoordSysType: 4326,
  }
  expect(await service.getDatasetsByWorkspaceDatasource()).toEqual([
    { alias: 'Site', engineType: 219, data: [{ ...wells, coordParams }] },
  ])
  await service.closeDatasourceByAlias('Site')
  expect(await service.getDatasources()).toEqual([])
  // The datasource is closed by now, so it is read by its path. Reading it this way must not leave
  // it open, which the next check confirms.
  expect(await service.getDatasetsByExternalDatasource(site)).toEqual([wells])
  expect(await service.getDatasources()).toEqual([])
  // With `true` as second argument the datasource stays open afterwards, and the session can
  // resolve its alias to the path.
  await service.getDatasetsByDatasource(site, true)
  expect(session.path('Site')).toBe(site.server)
})

test('names are taken in any letter case, and a datasource that is gone has no free ones', async () => {
  expect(await service.isAvailableDatasetName('Site', 'wells')).toBe(false)
  expect(await service.isAvailableDatasetName('Site', 'Wells_1')).toBe(true)
  // An unknown datasource rejects instead of answering false, so callers can tell it from a name
  // that is taken.
  await expect(service.isAvailableDatasetName('Gone', 'Wells')).rejects.toMatchObject({ name: 'NotFound' })
  await expect(service.createDataset('Site', 'WELLS', 1)).rejects.toMatchObject({ name: 'Exists' })
  await expect(service.createDatasource(site)).rejects.toMatchObject({ name: 'Exists' })
})

test('closing without an alias keeps what the open map shows and what the user opened', async () => {
  const other = { alias: 'Other', server: `${folder}/Other.pqb` }
  await service.createDatasourceFile({ ...other, description: 'Label' })
  await service.openDatasource(other)
  const dataset = await session.data.dataset({ path: site.server, dataset: 'Wells' })
  session.replace(newMap('Demo'))
  session.change((map) => ({ ...map, layers: [newLayer(map, 'Site', dataset)] }))
  await service.closeDatasourceByAlias('')
  expect([...session.datasources.keys()].sort()).toEqual(['Other', 'Site'])
  // A datasource can't be deleted while a layer of the open map shows one of its datasets. Once
  // the map is closed with `replace(null)` the same call succeeds, even with the file open under a
  // second alias.
  await expect(service.deleteDatasource(site.server)).rejects.toMatchObject({ name: 'ReadOnly' })
  session.replace(null)
  await service.openDatasource({ ...site, alias: 'The same' })
  expect(await service.deleteDatasource(site.server)).toBe(true)
  // No datasource was created at this path, and deleting it still answers true.
  expect(await service.deleteDatasource(site.server.replace('pqb', 'pqd'))).toBe(true)
  await expect(service.getDatasetsByExternalDatasource(site)).rejects.toMatchObject({ name: 'NotFound' })
})

test('a dataset goes through a shared file and comes back with its fields', async () => {
  const albers = {
    name: 'Albers',
    definition:
      '+proj=aea +lat_1=25 +lat_2=47 +lat_0=0 +lon_0=105 +x_0=0 +y_0=0 +ellps=krass +towgs84=15.8,-154.4,-82.3 +units=m +no_defs',
  }
  const data = session.data
  const names = { INT: FieldType.INT32, BIG: FieldType.INT64, REAL: FieldType.DOUBLE, WORD: FieldType.TEXT }
  const fields = Object.entries(names).map(([name, type]) => plainField(name, type))
  await data.createDataset(site.server, { name: 'Areas', type: DatasetType.REGION, crs: albers, fields })
  // Positions are in metres of the Albers system, not degrees. The ring starts and ends at the
  // same position, so the check on its first position below holds whichever way round the ring is
  // written.
  const ring = [
    [1e5, 4e6],
    [1e5, 4.1e6],
    [2e5, 4.1e6],
    [1e5, 4e6],
  ]
  // The values are chosen for their edge cases: the first object has none, 5e9 is beyond 32 bits
  // (at most 2147483647), a REAL of 1 looks like an integer in JSON, and the text contains a line
  // break.
  await data.append({ path: site.server, dataset: 'Areas' }, [
    { geometry: { type: 'Polygon', coordinates: [ring] }, values: {} },
    {
      geometry: { type: 'Polygon', coordinates: [ring] },
      values: { INT: 1, BIG: 5e9, REAL: 1.5, WORD: 'a\nb' },
    },
    { geometry: { type: 'Polygon', coordinates: [ring] }, values: { INT: 2, REAL: 1 } },
  ])
  await service.getDatasetToGeoJson('Site', 'Areas', '/Quorvi/Areas.json')
  // Each object takes one line that parses as a feature by itself. The line break in WORD must be
  // escaped for this, otherwise there would be more than three lines.
  const lines = (await files.readText('/Quorvi/Areas.json')).trimEnd().split('\n')
  const [longitude, latitude] = JSON.parse(lines[0]!).geometry.coordinates[0][0]
  // The export converts to degrees: 100000 m east of the central meridian at 105 comes out at
  // about 106.15.
  expect([lines.length, longitude, latitude]).toEqual([
    3,
    expect.closeTo(106.1498, 4),
    expect.closeTo(37.341, 4),
  ])

  await service.importDatasetFromGeoJson('Site', 'Received', '/Quorvi/Areas.json', DatasetType.REGION)
  const received = { alias: 'Site', datasetName: 'Received' }
  const infos = await service.getFieldInfos(received)
  // The first field is not one of the four, so it is left out of the comparison. The others must
  // come back in the same order and with the same types, although JSON numbers don't tell INT32,
  // INT64 and DOUBLE apart.
  expect(infos.slice(1).map(({ name, type }) => [name, type])).toEqual(Object.entries(names))
  const typeFilter = [FieldType.INT32, FieldType.DOUBLE]
  expect((await service.getFieldInfos(received, { typeFilter })).map(({ name }) => name)).toEqual([
    'INT',
    'REAL',
  ])
  expect(await service.isPrgCoordSysWGS1984(received)).toBe(true)
  expect(await service.isPrgCoordSysWGS1984({ ...received, datasetName: 'Areas' })).toBe(false)
  // Ids count from 1 in file order, so 2 is the object that has all four values.
  const [feature] = await data.features({ path: site.server, dataset: 'Received' }, [2])
  expect(feature!.values).toEqual({ INT: 1, BIG: 5e9, REAL: 1.5, WORD: 'a\nb' })
})

test('fields that only their case tells apart are all taken in', async () => {
  const properties = { name: 'Elm', NAME: 5, OvID: 9 }
  const feature = { type: 'Feature', geometry: { type: 'Point', coordinates: [8, 50] }, properties }
  await files.write('/Quorvi/Trees.json', JSON.stringify(feature))
  await service.importDatasetFromGeoJson('Site', 'Trees', '/Quorvi/Trees.json', DatasetType.POINT)
  const [tree] = await session.data.features({ path: site.server, dataset: 'Trees' }, [1])
  // The second of the two clashing names gets a suffix, and neither value is lost. OvID doesn't
  // appear among the values, and the object is found under id 1, not 9.
  expect(tree!.values).toEqual({ name: 'Elm', NAME_1: 5 })
})

test('an object of several points is shared whole', async () => {
  const geometry = {
    type: 'MultiPoint',
    coordinates: [
      [8, 50],
      [9, 51],
    ],
  }
  const feature = { type: 'Feature', geometry, properties: {} }
  await files.write('/Quorvi/Pairs.json', JSON.stringify(feature))
  await service.importDatasetFromGeoJson('Site', 'Pairs', '/Quorvi/Pairs.json', DatasetType.POINT)
  const pairs = { path: site.server, dataset: 'Pairs' }
  expect(await session.data.features(pairs, [1])).toMatchObject([{ geometry }])
  // The type stays POINT, and `multiPoint` records that an object may have more than one position.
  expect(await session.data.dataset(pairs)).toMatchObject({ type: DatasetType.POINT, multiPoint: true })
})

test('copies go into another file, whole and under free names', async () => {
  const target = `${folder}/Export.pqb`
  await session.data.append({ path: site.server, dataset: 'Wells' }, [
    { geometry: { type: 'Point', coordinates: [8, 50] }, values: {} },
  ])
  await service.createDatasourceFile({ server: target })
  await service.copyDataset(site.server, target, ['Wells'])
  // The same copy again must not overwrite the first one, so it arrives as "Wells_1".
  await service.copyDataset(site.server, target, ['Wells'])
  expect(
    (await service.getDatasetsByExternalDatasource({ server: target })).map((each) => each.datasetName),
  ).toEqual(['Wells', 'Wells_1'])
  await session.openDatasource('Export', target)
  // The box of a single point has no extent: left equals right and bottom equals top. That it is
  // there at all shows that the second copy took the object along.
  expect(await service.getDatasetBounds({ datasource: 'Export', dataset: 'Wells_1' })).toEqual({
    left: 8,
    bottom: 50,
    right: 8,
    top: 50,
  })
  // Here the datasource is named by its path, where the road network test passes an alias. Of the
  // two copies one is left.
  await service.removeDatasetByName(target, 'Wells')
  expect((await service.getDatasetsByDatasource({ alias: 'Export' })).list).toHaveLength(1)
})
