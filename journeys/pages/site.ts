/*
 * Fills a datasource with made-up wells, tracks and blocks, builds a map of them and opens it in
 * the application. Options add a base map, a picture, heights or material for templates. All
 * features follow from their index, so expected values can be worked out by hand. The data has to
 * be stored before layers are added, the map saved before it is opened, and the stored state
 * restored before the store is changed.
 */
import { DatasetType, FieldType, OMap } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import { plainField } from '../../src/engine/data/plainField'
import type { Feature } from '../../src/engine/data/types'
import { files } from '../../src/platform/files/files'
import { LayerUtils } from '../../src/screens/layers/LayerUtils'
import { openMap, persistor, setAgreeToProtocol, setLanguage, store } from '../../src/store'
import { GLOBAL } from '../../src/utils/GLOBAL'

const crs = { name: 'WGS 84', code: 4326, definition: '+proj=longlat +datum=WGS84 +no_defs' }
const { TEXT, INT16, INT32, INT64, DOUBLE, BOOLEAN, DATETIME } = FieldType
/**
 * Limits how many wells are built and appended at once, so a large count does not need all
 * features in memory together.
 */
const batch = 20_000

type NewFeature = Omit<Feature, 'id'>

/** Wells in lines of a hundred. The id of each is its depth, as long as that fits. */
function wells(from: number, count: number): NewFeature[] {
  return Array.from({ length: count }, (_, place) => {
    const id = from + place
    return {
      geometry: {
        type: 'Point',
        coordinates: [116.3 + (id % 100) * 0.001, 39.9 + Math.floor(id / 100) * 0.001],
      },
      values: {
        NAME: `W${String(id).padStart(3, '0')}`,
        DEPTH: Math.min(id, 32767),
        SERIAL: 9007199254740000n + BigInt(id),
        FLOW: id / 8,
        DRY: id % 3 === 0,
        VISITED: '2026-03-01 09:05',
      },
    }
  })
}

const blocks: NewFeature[] = Array.from({ length: 12 }, (_, place) => {
  // Four blocks to a row and three rows, all south of the wells. Block 5 starts at 116.325, 39.88,
  // and gaps of 0.005 and 0.002 degrees stay between neighbours.
  const [left, bottom] = [116.3 + (place % 4) * 0.025, 39.87 + Math.floor(place / 4) * 0.01]
  const ring = [
    [left, bottom],
    [left, bottom + 0.008],
    [left + 0.02, bottom + 0.008],
    [left + 0.02, bottom],
    [left, bottom],
  ]
  return {
    geometry: { type: 'Polygon', coordinates: [ring] },
    values: {
      NAME: `B${String(place + 1).padStart(2, '0')}`,
      POP: place * 10,
      Q: (place * 40) / 11,
      M: 20 + place,
      F: 40 - place,
    },
  }
})

const tracks: NewFeature[] = [1, 2, 3, 4, 5].map((track) => ({
  geometry: {
    type: 'LineString',
    coordinates: [
      [116.3, 39.9 - track * 0.004],
      [116.4, 39.9 - track * 0.004],
    ],
  },
  values: { NAME: `T${track}` },
}))

/** Heights from 0 to 63, which no layer shows yet. */
async function addHeights(server: string): Promise<void> {
  const { data } = await engine()
  const spec = { name: 'Dem', type: DatasetType.GRID, crs, width: 8, height: 8, bands: 1 }
  await data.createRaster(server, {
    ...spec,
    bounds: { left: 116.3, bottom: 39.86, right: 116.4, top: 39.9 },
  })
  const window = { column: 0, row: 0, width: 8, height: 8 }
  // Each cell holds its own index, counted row by row: column 2 of the second row has the height
  // 10.
  await data.writeRaster({ path: server, dataset: spec.name }, window, [
    Float32Array.from({ length: 64 }, (_, cell) => cell),
  ])
}

/** A dim picture under the wells: dark in the west, half bright in the east. */
async function addPicture(server: string): Promise<void> {
  const { data } = await engine()
  const spec = { name: 'Photo', type: DatasetType.IMAGE, crs, width: 64, height: 32, bands: 3 }
  await data.createRaster(server, {
    ...spec,
    bounds: { left: 116.3, bottom: 39.9, right: 116.4, top: 39.95 },
  })
  // Brightness depends on the column alone and goes from 40 to 103. The same cells serve all three
  // bands, which makes the picture grey.
  const cells = Float32Array.from({ length: 64 * 32 }, (_, cell) => 40 + (cell % 64))
  const window = { column: 0, row: 0, width: 64, height: 32 }
  await data.writeRaster({ path: server, dataset: spec.name }, window, [cells, cells, cells])
}

interface Site {
  module: string
  language: 'EN' | 'FR' | 'AR' | 'CN'
  /**
   * With 0 the dataset and its layer are still made, only empty.
   */
  wells: number
  withBaseMap: boolean
  withPicture?: boolean
  withHeights?: boolean
  /** An empty drawing, which takes every shape, and a template that is damaged. */
  forTemplates?: boolean
}

/** The guest's map "Demo": wells, tracks and blocks over a base map of two layers. */
async function makeSite({ module, language, wells: count, withBaseMap, ...extra }: Site): Promise<void> {
  const session = await engine()
  const server = `${session.account}/Data/Datasource/Site.pqb`
  await session.data.createDatasource(server)
  await session.openDatasource('Site', server)
  if (withBaseMap) await LayerUtils.addBaseMap([], LayerUtils.getDefaultBaseMapData('CN'))

  const name = plainField('NAME', TEXT)
  const wellFields = [
    name,
    plainField('DEPTH', INT16),
    plainField('SERIAL', INT64),
    plainField('FLOW', DOUBLE),
    plainField('DRY', BOOLEAN),
    plainField('VISITED', DATETIME),
  ]
  // The order here is also the order in which layers are added further down.
  const datasets = [
    {
      spec: {
        name: 'Blocks',
        type: DatasetType.REGION,
        fields: [name, plainField('POP', INT32), ...['Q', 'M', 'F'].map((key) => plainField(key, DOUBLE))],
      },
      all: blocks,
    },
    { spec: { name: 'Tracks', type: DatasetType.LINE, fields: [name] }, all: tracks },
    { spec: { name: 'Wells', type: DatasetType.POINT, fields: wellFields }, all: [] },
    ...(extra.forTemplates
      ? [{ spec: { name: 'Sketch', type: DatasetType.CAD, fields: [name] }, all: [] }]
      : []),
  ]
  for (const { spec, all } of datasets) {
    await session.data.createDataset(server, { ...spec, crs })
    if (all.length) await session.data.append({ path: server, dataset: spec.name }, all)
  }
  // Ids start at 1 and the last batch is cut to what remains: 45000 wells come as 20000, 20000 and
  // 5000.
  for (let from = 1; from <= count; from += batch)
    await session.data.append(
      { path: server, dataset: 'Wells' },
      wells(from, Math.min(batch, count - from + 1)),
    )
  // The text breaks off inside its first tag, so it cannot be read as XML.
  if (extra.forTemplates) await files.write(`${session.account}/Data/Template/Torn.xml`, '<feature')
  if (extra.withHeights) await addHeights(server)
  // The picture becomes a layer before the datasets do, which is what puts it under the wells. The
  // heights above get no layer at all.
  if (extra.withPicture) {
    await addPicture(server)
    await OMap.addLayers(['Photo'], 'Site')
  }
  for (const { spec } of datasets) await OMap.addLayers([spec.name], 'Site')
  await OMap.saveMapName('Demo')
  // The old state must be back before anything is dispatched, or it could replace the new values.
  // The function kept here is called after the last dispatch.
  await persistor.restored
  const keep = persistor.keepChanges()
  GLOBAL.Type = module as typeof GLOBAL.Type
  // The folder is written out here, so it must be the one of the session's account, under which
  // the datasource was made.
  await store.dispatch(openMap({ name: 'Demo', path: '/Quorvi/User/Customer/Data/Map/Demo.xml' }))
  await store.dispatch(setAgreeToProtocol(true))
  await store.dispatch(setLanguage(language, true))
  await keep()
}

const site = { makeSite }
export type SiteMaker = typeof site
Object.assign(globalThis, { site })
