import { DatasetType, FieldType, OCollector, OMap, OVCollectorType } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import type { Feature } from '../../src/engine/data/types'
import { files } from '../../src/platform/files/files'
import { openMap, persistor, setAgreeToProtocol, setLanguage, store } from '../../src/store'
import { GLOBAL } from '../../src/utils/GLOBAL'

const crs = { name: 'WGS 84', code: 4326, definition: '+proj=longlat +datum=WGS84 +no_defs' }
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

/** The guest's "FieldMap" with wells, parcels and a road, as the map that `module` has opened last. */
async function makeFieldMap(module: string): Promise<void> {
  const session = await engine()
  const server = `${session.account}/Data/Datasource/Field.pqb`
  await session.data.createDatasource(server)
  await session.openDatasource('Field', server)
  const datasets = [
    { spec: { name: 'Parcels', type: DatasetType.REGION, crs, fields: [value] }, features: parcels },
    { spec: { name: 'Roads', type: DatasetType.LINE, crs, fields: [name] }, features: roads },
    { spec: { name: 'Wells', type: DatasetType.POINT, crs, fields: [name] }, features: wells },
  ]
  for (const { spec, features } of datasets) {
    await session.data.createDataset(server, spec)
    await session.data.append({ path: server, dataset: spec.name }, features)
    await OMap.addLayers([spec.name], 'Field')
  }
  await OMap.saveMapName('FieldMap')
  await persistor.restored
  const keep = persistor.keepChanges()
  GLOBAL.Type = module as typeof GLOBAL.Type
  await store.dispatch(openMap({ name: 'FieldMap', path: '/Quorvi/User/Customer/Data/Map/FieldMap.xml' }))
  await store.dispatch(setAgreeToProtocol(true))
  await store.dispatch(setLanguage('EN', true))
  await keep()
}

const field = { makeFieldMap, OCollector, OVCollectorType, files }
export type Field = typeof field
Object.assign(globalThis, { field })
