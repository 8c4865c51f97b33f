/*
 * Makes a datasource with a raster and four datasets of objects, adds them to a map, saves that
 * map as 'Looks' and records it in the store as the open one. The engine's session and the store
 * are both changed, in this order: data, layers, view, saved map, store. `looks` on the global
 * object gives callers the one function that does it all. The places are multiples of `side`, so
 * the layout keeps its proportions if that changes.
 */
import { DatasetType, FieldType, OMap } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import { plainField } from '../../src/engine/data/plainField'
import type { Feature } from '../../src/engine/data/types'
import { openMap, persistor, setAgreeToProtocol, setLanguage, store } from '../../src/store'
import { GLOBAL } from '../../src/utils/GLOBAL'

const crs = { name: 'WGS 84', code: 4326, definition: '+proj=longlat +datum=WGS84 +no_defs' }
const fields = [plainField('NAME', FieldType.TEXT)]
/** In degrees: the side of the square parcel around which everything lies. */
const side = 0.01

type NewFeature = Omit<Feature, 'id'>

/**
 * A point named 'oak'. The dataset of texts reuses it and adds `text`, so 'Well 3' has that name
 * too.
 */
const at = (x: number, y: number): NewFeature => ({
  geometry: { type: 'Point', coordinates: [x, y] },
  values: { NAME: 'oak' },
})

/**
 * Counter-clockwise from the origin, with the first corner again at the end to close the ring.
 */
const corners = [
  [0, 0],
  [side, 0],
  [side, side],
  [0, side],
  [0, 0],
]

/**
 * The places keep clear of each other: the parcel fills 0 to 0.01, the road runs above it at
 * 0.014, the trees stand to the left at -0.004 and the text lies below at -0.004.
 */
const datasets: { name: string; type: 1 | 3 | 5 | 7; all: NewFeature[] }[] = [
  {
    name: 'Parcels',
    type: DatasetType.REGION,
    all: [{ geometry: { type: 'Polygon', coordinates: [corners] }, values: { NAME: 'home' } }],
  },
  {
    name: 'Roads',
    type: DatasetType.LINE,
    all: [
      {
        geometry: {
          type: 'LineString',
          coordinates: [
            [-side / 2, 1.4 * side],
            [1.5 * side, 1.4 * side],
          ],
        },
        values: { NAME: 'mill lane' },
      },
    ],
  },
  { name: 'Trees', type: DatasetType.POINT, all: [at(-0.4 * side, 0), at(-0.4 * side, side)] },
  { name: 'Names', type: DatasetType.TEXT, all: [{ ...at(side / 2, -0.4 * side), text: 'Well 3' }] },
]

/** The guest's map "Looks" in a datasource "Field": one layer for each kind of data, around a parcel at 0°, 0°. */
async function makeLooks(language: 'EN' | 'FR' | 'AR' = 'EN'): Promise<void> {
  const session = await engine()
  const server = `${session.account}/Data/Datasource/Field.pqb`
  await session.data.createDatasource(server)
  await session.openDatasource('Field', server)
  const relief = { path: server, dataset: 'Relief' }
  // Right of the parcel, from 0.011 to 0.015. Four columns over 0.004° and ten rows over 0.01°
  // make cells of 0.001° by 0.001°.
  const bounds = { left: 1.1 * side, bottom: 0, right: 1.5 * side, top: side }
  await session.data.createRaster(server, {
    name: relief.dataset,
    type: DatasetType.GRID,
    crs,
    bounds,
    width: 4,
    height: 10,
    bands: 1,
  })
  // The 40 cells of 4 by 10 get the values 0 to 39, so no two are alike. A change of width or
  // height has to be made here as well.
  const cells = Float32Array.from({ length: 40 }, (_, cell) => cell)
  await session.data.writeRaster(relief, { column: 0, row: 0, width: 4, height: 10 }, [cells])
  // The raster's layer is added before those of the objects, which follow in the order of
  // `datasets`.
  await OMap.addLayers([relief.dataset], 'Field')
  for (const { name, type, all } of datasets) {
    await session.data.createDataset(server, { name, type, fields, crs })
    await session.data.append({ path: server, dataset: name }, all)
    await OMap.addLayers([name], 'Field')
  }
  // Looks at the middle of the parcel, 0.005°, 0.005°. This comes before saving, so that it goes
  // into the saved map.
  session.change((document) => ({
    ...document,
    view: { ...document.view, center: [side / 2, side / 2], scale: 40_000 },
  }))
  await OMap.saveMapName('Looks')
  // The dispatches wait for `restored`. `keep` is taken before the first of them and awaited after
  // the last, so the function doesn't end before that call has finished.
  await persistor.restored
  const keep = persistor.keepChanges()
  GLOBAL.Type = 'MAP_THEME'
  await store.dispatch(openMap({ name: 'Looks', path: '/Quorvi/User/Customer/Data/Map/Looks.xml' }))
  await store.dispatch(setAgreeToProtocol(true))
  await store.dispatch(setLanguage(language, true))
  await keep()
}

const looks = { makeLooks }
export type LooksMaker = typeof looks
Object.assign(globalThis, { looks })
