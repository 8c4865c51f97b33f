/*
 * Builds small maps whose contents are known to the last coordinate, so that what the application
 * measures or derives from them can be checked. Each maker describes its datasets and leaves the
 * work to `makeMap`, which writes them, adds the layers, saves the map and then tells the store
 * that a given module has it open. Some maps lie in degrees, others on a plane in metres with its
 * origin at 0, 0. Scripts reach the makers, together with the engine and its bridge objects,
 * through the global `field`.
 */
import { DatasetType, FieldType, OCollector, OMap, OVCollectorType } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import type { DatasetKind } from '../../src/engine/codes/DatasetType'
import type { DatasetSpec, Feature } from '../../src/engine/data/types'
import { wgs84 } from '../../src/engine/geometry/crs'
import { localPlane } from '../../src/engine/geometry/localPlane'
import type { CoordinateSystem } from '../../src/engine/geometry/types'
import { files } from '../../src/platform/files/files'
import { openMap, persistor, setAgreeToProtocol, setLanguage, store } from '../../src/store'
import { GLOBAL } from '../../src/utils/GLOBAL'

/**
 * The pattern for the other fields too: `name` is a copy with another name and type, and the
 * fields of "Town" are copies of that.
 */
const value = {
  name: 'value',
  caption: 'value',
  type: FieldType.DOUBLE,
  length: 0,
  required: false,
  defaultValue: null,
  system: false,
}
const name = { ...value, name: 'name', caption: 'name', type: FieldType.TEXT }

type NewFeature = Omit<Feature, 'id'>

/**
 * The rows mix texts and numbers, so TypeScript takes each entry for either; `Number` settles the
 * type of the coordinates without changing them.
 */
const wells: NewFeature[] = [
  ['W1', 116.39, 39.9],
  ['W2', 116.4, 39.9],
  ['W3', 116.395, 39.905],
].map(([well, x, y]) => ({
  geometry: { type: 'Point', coordinates: [Number(x), Number(y)] },
  values: { name: well! },
}))

/** Four squares side by side, south of the wells. */
const parcels: NewFeature[] = [5, 15, 25, 35].map((each, place) => {
  // Each is 0.003° wide with 0.0005° to the next: the first ends at 116.391, the second starts at
  // 116.3915.
  const [left, right] = [116.388 + place * 0.0035, 116.391 + place * 0.0035]
  const ring = [
    [left, 39.893],
    [left, 39.896],
    [right, 39.896],
    [right, 39.893],
    [left, 39.893],
  ]
  return { geometry: { type: 'Polygon', coordinates: [ring] }, values: { value: each } }
})

/**
 * Runs midway between the parcels, which end at 39.896, and the two southern wells at 39.9.
 */
const roads: NewFeature[] = [
  {
    geometry: {
      type: 'LineString',
      coordinates: [
        [116.386, 39.898],
        [116.404, 39.898],
      ],
    },
    values: { name: 'Quay' },
  },
]

interface NewDataset {
  name: string
  type: DatasetKind
  fields: DatasetSpec['fields']
  features: NewFeature[]
}

/** A map of the guest with a layer for each dataset, the first one at the bottom, as the map that `module` has opened last. */
async function makeMap(
  module: string,
  map: string,
  datasource: string,
  crs: CoordinateSystem,
  datasets: NewDataset[],
) {
  const session = await engine()
  const server = `${session.account}/Data/Datasource/${datasource}.pqb`
  await session.data.createDatasource(server)
  await session.openDatasource(datasource, server)
  // One dataset after the other, since the order of the layers follows from it. `features` is
  // split off because the rest is the description that `createDataset` takes.
  for (const { features, ...spec } of datasets) {
    await session.data.createDataset(server, { ...spec, crs })
    await session.data.append({ path: server, dataset: spec.name }, features)
    await OMap.addLayers([spec.name], datasource)
  }
  // The map is saved before the store is given the path of its file.
  await OMap.saveMapName(map)
  await persistor.restored
  // Has to start after the stored state is in and before the first dispatch; awaiting `keep` at
  // the end makes the maker wait for it.
  const keep = persistor.keepChanges()
  GLOBAL.Type = module as typeof GLOBAL.Type
  await store.dispatch(openMap({ name: map, path: `/Quorvi/User/Customer/Data/Map/${map}.xml` }))
  await store.dispatch(setAgreeToProtocol(true))
  await store.dispatch(setLanguage('EN', true))
  await keep()
}

/** "FieldMap" with wells, parcels and a road. */
const makeFieldMap = (module: string) =>
  makeMap(module, 'FieldMap', 'Field', wgs84, [
    { name: 'Parcels', type: DatasetType.REGION, fields: [value], features: parcels },
    { name: 'Roads', type: DatasetType.LINE, fields: [name], features: roads },
    { name: 'Wells', type: DatasetType.POINT, fields: [name], features: wells },
  ])

/**
 * The value matters for the depths of "Plan": it rises by 10 over 100 m to the east and by 20 to
 * the north, so the middle of the four points comes to 25.
 */
const point = (x: number, y: number, value = 0): NewFeature => ({
  geometry: { type: 'Point', coordinates: [x, y] },
  values: { value },
})
/** A square along the axes. */
function square(from: number, to: number, value = 0): NewFeature {
  // `from` and `to` hold for both axes. In "Plan", the squares 50 to 150 and 0 to 100 thus overlap
  // in 50 by 50 m, which is 2,500 square metres.
  const ring = [
    [from, from],
    [to, from],
    [to, to],
    [from, to],
    [from, from],
  ]
  return { geometry: { type: 'Polygon', coordinates: [ring] }, values: { value } }
}

/** "Plan" in whole metres: what comes out of it can be worked out by hand. */
const makePlan = (module: string) =>
  makeMap(module, 'Plan', 'Plan', localPlane([0, 0]), [
    { name: 'Land', type: DatasetType.REGION, fields: [value], features: [square(0, 1000)] },
    { name: 'Old', type: DatasetType.CAD, fields: [value], features: [square(50, 150, 2)] },
    { name: 'New', type: DatasetType.REGION, fields: [value], features: [square(0, 100, 1)] },
    {
      name: 'Depths',
      type: DatasetType.POINT,
      fields: [value],
      features: [point(0, 0, 10), point(100, 0, 20), point(0, 100, 30), point(100, 100, 40)],
    },
    { name: 'Sites', type: DatasetType.POINT, fields: [value], features: [point(250, 500), point(750, 500)] },
    {
      name: 'Road',
      type: DatasetType.LINE,
      fields: [value],
      features: [
        {
          geometry: {
            type: 'LineString',
            coordinates: [
              [0, 0],
              [1000, 0],
            ],
          },
          values: { value: 7 },
        },
      ],
    },
  ])

/** "Trees": a hundred points, evenly on a square of 1,000 m that is a layer, too. */
const makeTrees = (module: string) =>
  makeMap(module, 'Trees', 'Trees', localPlane([0, 0]), [
    { name: 'Land', type: DatasetType.REGION, fields: [value], features: [square(0, 1000)] },
    {
      name: 'Trees',
      type: DatasetType.POINT,
      fields: [value],
      features: Array.from({ length: 100 }, (_, place) =>
        point(50 + 100 * (place % 10), 50 + 100 * Math.floor(place / 10)),
      ),
    },
  ])

/** "Town": places to eat at, the nearest two 0.01° and 0.02° east of the map's middle, and a bank to the north. */
const makeTown = (module: string) => {
  const fields = ['name', 'category', 'address'].map((each) => ({ ...name, name: each, caption: each }))
  // Twelve cafés in a row along 50° north, from 10.015 to 10.125, numbered from 1 in both name and
  // address.
  const places = Array.from({ length: 12 }, (_, place) => ({
    geometry: { type: 'Point' as const, coordinates: [10.015 + place / 100, 50] },
    values: { name: `Café ${place + 1}`, category: 'FOOD', address: `Harbour Road ${place + 1}` },
  }))
  // Closer than the first café in degrees but farther in metres: 0.009° of latitude is about 1,000
  // m, whereas 0.01° of longitude at 50° north is only about 715 m.
  const bank = {
    geometry: { type: 'Point' as const, coordinates: [10.005, 50.009] },
    values: { name: 'Town Bank', category: 'bank', address: 'North Lane 1' },
  }
  // Its middle lies at 10.005, 50, which is 0.01° west of the first café and due south of the
  // bank.
  const road = {
    geometry: {
      type: 'LineString' as const,
      coordinates: [
        [9.985, 49.99],
        [10.025, 50.01],
      ],
    },
    values: { name: 'Main Street' },
  }
  return makeMap(module, 'Town', 'Town', wgs84, [
    { name: 'Roads', type: DatasetType.LINE, fields: [name], features: [road] },
    { name: 'Places', type: DatasetType.POINT, fields, features: [...places, bank] },
  ])
}

const line = (...coordinates: [x: number, y: number][]): NewFeature => ({
  geometry: { type: 'LineString', coordinates },
  values: {},
})

/** "Square": a road round 100 m, whose north side takes 150 m, and one apart. Its network is called "ways", another one is empty. */
async function makeSquare(module: string) {
  // The peak of the north side lies about 55.9 m above its ends, so that each half is 75 m long.
  // From 0, 0 to 100, 100 it is therefore 200 m by the east and 250 m by the north. The last road
  // is 60 m south and touches none of the others.
  const roads = [
    line([0, 0], [100, 0]),
    line([100, 0], [100, 100]),
    line([0, 0], [0, 100]),
    line([100, 100], [50, 100 + Math.sqrt(75 ** 2 - 50 ** 2)], [0, 100]),
    line([0, -60], [100, -60]),
  ]
  await makeMap(module, 'Square', 'Square', localPlane([0, 0]), [
    { name: 'Roads', type: DatasetType.LINE, fields: [], features: roads },
  ])
  // Needs the roads that `makeMap` has just written, and puts the network into the same
  // datasource.
  await OMap.buildOutdoorNetwork({
    ...{ sourceDatasourceName: 'Square', sourceDatasetName: 'Roads', datasourceName: 'Square' },
    filePath: '/Quorvi/User/Customer/Data/Datasource/ways.onm',
  })
  const { data, path } = await engine()
  // Gets no features, so there is also a network without any roads to choose. `makeMap` has opened
  // the datasource, which is why its path is known here.
  await data.createDataset(path('Square')!, { name: 'empty', type: DatasetType.Network, crs: wgs84 })
}

const makers = { makeFieldMap, makePlan, makeTrees, makeTown, makeSquare }
/**
 * The engine and bridge objects go along, so that a script can look at the data after a maker has
 * finished.
 */
const field = { ...makers, OMap, OCollector, OVCollectorType, engine, files }
export type Field = typeof field
Object.assign(globalThis, { field })
