/*
 * Builds road networks from lines in a test map and checks what can then be found, routed and
 * shown. Each test starts from its own map and memory files, made by town. Building leaves two
 * things that have to agree: a file in the account, which is opened here to look for paths, and a
 * dataset in the datasource "Field", which is read back as edges. The tests also cover lines that
 * almost meet, refused paths, a copy that fails halfway and a file with other contents.
 */
import { expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { plainField } from '../data/plainField'
import { fieldPath, openTestMap } from '../edit/testMap'
import { transformer, wgs84 } from '../geometry/crs'
import { linesOf } from '../geometry/lines'
import type { CoordinateSystem, Geometry, Line } from '../geometry/types'
import { openNetwork } from '../roads/openNetwork'
import { testStreets } from '../roads/testStreets'
import { createSideWork } from '../worker/sideWork'
import { createNetworkOperations } from './networks'

const folder = '/Quorvi/User/Customer/Data/Datasource'
const utm: CoordinateSystem = {
  name: 'WGS 84 / UTM zone 32N',
  code: 32632,
  definition: '+proj=utm +zone=32 +datum=WGS84 +units=m +no_defs',
}
/**
 * The roads are read from the same datasource that gets the network's dataset, so afterwards it
 * holds both "Roads" and "town".
 */
const plan = {
  ...{ sourceDatasourceName: 'Field', sourceDatasetName: 'Roads', datasourceName: 'Field' },
  filePath: `${folder}/town.onm`,
}

/**
 * Lays the streets, given in degrees, into a dataset with the wanted coordinates and name field.
 * In other coordinates one line far off the earth is added, which the build has to survive without
 * spoiling the bounds or the paths.
 */
async function town(crs = wgs84, fieldName = 'RoadName', lines = testStreets) {
  const there = transformer(wgs84, crs) ?? ((position) => position)
  const objects = lines.map(({ positions, road }) => {
    const geometry: Geometry = { type: 'LineString', coordinates: positions.map(there) }
    return { geometry, values: { [fieldName]: road ?? '' } }
  })
  // Metres that are on no earth.
  if (crs !== wgs84)
    objects.push({
      geometry: {
        type: 'LineString',
        coordinates: [
          [1e30, 0],
          [1e30, 9],
        ],
      },
      values: { [fieldName]: '' },
    })
  const fields = [plainField(fieldName, FieldType.TEXT)]
  const map = await openTestMap([{ name: 'Roads', type: DatasetType.LINE, crs, fields, objects }])
  const files = new DeviceFiles(memoryStore()) as unknown as FileService
  // The side work shares the map's data and these files, so what it builds can be checked through
  // both.
  const sideWork = createSideWork(map.session.data, files, map.startSideWorker)
  return { map, files, networks: createNetworkOperations(map.session, files, sideWork) }
}

test.each<[string, CoordinateSystem, string]>([
  ['degrees', wgs84, 'RoadName'],
  ['metres', utm, 'strasse'],
])(
  'roads in %s become a network that is found by its name and leads in true metres',
  async (_, crs, field) => {
    const { map, files, networks } = await town(crs, field)
    expect(await networks.buildOutdoorNetwork({ ...plan, sourceDatasetFiled: field })).toBe(true)

    const entry = {
      name: 'town',
      isIndoor: false,
      datasourceName: 'Field',
      datasetName: 'town',
      modelFileName: 'town',
    }
    // The second list holds the road networks; the first is for buildings.
    expect((await networks.getAllNavData())[1].data).toEqual([entry])
    expect(await networks.getPointBelongs(10.0099, 50.0049)).toEqual([entry])
    expect(await networks.getPointBelongs(10.05, 50.05)).toEqual([])
    expect(await networks.isInBounds({ x: 10.0101, y: 50 }, entry)).toBe(true)

    const roads = await openNetwork(`${folder}/town.onm`, files)
    const [start, end] = [
      [10.001, 50],
      [10.005, 50.004],
    ].map((place) => roads.nearest(place, 20)!)
    const path = roads.path(start, end)!
    // The way goes 0.004 degrees east, about 286.8 metres at this latitude, then 0.004 degrees
    // north, about 444.9 metres: 731.7 together. In UTM the result has to be the same, so lengths
    // can't come from plain map units.
    expect(path.length).toBeCloseTo(731.7, 1)
    expect(path.stretches.map(({ road }) => road)).toEqual(['Main Street', 'Oak Avenue'])

    // The dataset shows it where the roads are, cut at the crossing.
    const edges = await map.objects('town')
    expect(edges.map(({ values }) => values.roadName)).toEqual([
      'Main Street',
      'Main Street',
      'Oak Avenue',
      'Oak Avenue',
    ])
    // Half of Main Street, 0.005 degrees of longitude at 50 degrees north.
    expect(edges[0].values.ovLength).toBeCloseTo(358.48, 1)
    const [corner] = linesOf(edges[0].geometry!)[0]
    const [wanted] = linesOf((await map.objects('Roads'))[0].geometry!)[0]
    // Compared in the dataset's own units, degrees or metres, so the edges must have been put back
    // into the coordinates of the source.
    expect(Math.hypot(corner[0] - wanted[0], corner[1] - wanted[1])).toBeLessThan(1e-6)
  },
)

// The gap is 0.00004 degrees of latitude, about 4.4 metres. With the field "RoadName" it is
// bridged, and the way of 0.002 degrees is 222 metres long; with "street" the lines stay apart and
// there is no path.
test.each([
  ['road', 'RoadName', 222],
  ['pipe', 'street', undefined],
])('a %s that ends four metres beside another one', async (_, field, length) => {
  const walk: Line = [
    [10.002, 50.002],
    [10.002, 50.00004],
  ]
  const { files, networks } = await town(wgs84, field, [...testStreets, { positions: walk }])
  await networks.buildOutdoorNetwork({ ...plan, sourceDatasetFiled: field })
  const roads = await openNetwork(`${folder}/town.onm`, files)
  const [start, end] = [walk[0], [10.002, 50]].map((place) => roads.nearest(place, 1)!)
  // Without a path both sides are undefined, which is what the second case expects.
  expect(roads.path(start, end)?.length.toFixed()).toBe(length?.toFixed())
})

test('a network comes whole or not at all, and never in place of another', async () => {
  const { map, files, networks } = await town()
  await networks.buildOutdoorNetwork(plan)
  await expect(networks.buildOutdoorNetwork(plan)).rejects.toMatchObject({ name: 'Exists' })
  // The path is checked before anything is read or built, so a file outside the session's account
  // is refused by its name alone.
  const outside = { ...plan, filePath: '/Quorvi/User/Anna/Data/Datasource/town.onm' }
  await expect(networks.buildOutdoorNetwork(outside)).rejects.toMatchObject({ name: 'BadName' })

  const { data } = map.session
  const copy = data.copyDatasets.bind(data)
  // Only copies into the map's datasource fail. Others go through, so the work gets as far as its
  // last step.
  vi.spyOn(data, 'copyDatasets').mockImplementation((from, names, to) =>
    to === fieldPath ? Promise.reject(new Error('The device is full')) : copy(from, names, to),
  )
  const more = `${folder}/more.onm`
  await expect(networks.buildOutdoorNetwork({ ...plan, filePath: more })).rejects.toThrow('full')
  // The file is written before the dataset is copied, so the failed copy has to take it away
  // again.
  expect(await files.exists(more)).toBe(false)
  expect((await data.datasource(fieldPath)).datasets.map(({ name }) => name)).toEqual(['Roads', 'town'])
})

test('a file that is no network is passed over', async () => {
  const { files, networks } = await town()
  // The ending is that of a network but the contents aren't, and listing must leave it out rather
  // than fail.
  await files.write(`${folder}/old.onm`, 'ways')
  expect((await networks.getAllNavData())[1].data).toEqual([])
})
