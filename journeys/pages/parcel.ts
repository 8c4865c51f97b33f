/*
 * Makes a small map of a parcel, a road and a tree, saves it and enters it in the store as the
 * open one, and can later read stored objects back together with their sizes. `make` and `read`
 * share only the account's folder: `read` takes any datasource file below it, not just the one
 * that `make` wrote. `pixel` is handed out too, so that a caller can turn layout units into
 * degrees.
 */
import { DatasetType, OMap } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import { lineLength } from '../../src/engine/geometry/lineLength'
import { isRegion } from '../../src/engine/geometry/region'
import { regionArea } from '../../src/engine/geometry/regionArea'
import type { Geometry } from '../../src/engine/geometry/types'
import { scaleAt } from '../../src/engine/view/projection'
import { openMap, persistor, setAgreeToProtocol, setLanguage, store } from '../../src/store'
import { GLOBAL } from '../../src/utils/GLOBAL'

const crs = { name: 'WGS 84', code: 4326, definition: '+proj=longlat +datum=WGS84 +no_defs' }
/** Degrees of one layout unit. */
const pixel = 0.00005
/**
 * The root for the datasource, the saved map and the files given to `read`.
 */
const account = '/Quorvi/User/Customer/Data'

/**
 * Clockwise from the origin and closed by its first corner.
 */
const square = [
  [0, 0],
  [0, 0.01],
  [0.01, 0.01],
  [0.01, 0],
  [0, 0],
]
/**
 * At `pixel` degrees to a layout unit the parcel is 0.01 / 0.00005 = 200 units wide. The road runs
 * 0.002°, or 40 units, above it, and the tree stands as far to its right.
 */
const datasets: { name: string; type: 1 | 3 | 5; geometry: Geometry }[] = [
  { name: 'Parcels', type: DatasetType.REGION, geometry: { type: 'Polygon', coordinates: [square] } },
  {
    name: 'Roads',
    type: DatasetType.LINE,
    geometry: {
      type: 'LineString',
      coordinates: [
        [0, 0.012],
        [0.01, 0.012],
      ],
    },
  },
  { name: 'Trees', type: DatasetType.POINT, geometry: { type: 'Point', coordinates: [0.012, 0.005] } },
]

/** The guest's map "Land": a square parcel, a road along it and a tree beside it. The place in its middle is `center`. */
async function make(module: string, center: readonly [number, number]): Promise<void> {
  const session = await engine()
  const server = `${account}/Datasource/Field.pqb`
  await session.data.createDatasource(server)
  await session.openDatasource('Field', server)
  // A dataset has to exist and hold its object before its layer is added.
  for (const { name, type, geometry } of datasets) {
    await session.data.createDataset(server, { name, type, crs })
    await session.data.append({ path: server, dataset: name }, [{ geometry, values: {} }])
    await OMap.addLayers([name], 'Field')
  }
  // Centre and scale are set before the map is saved, so that they are saved with it.
  await OMap.setMapCenter(...center)
  // `scaleAt` gives the scale at which a layout unit covers `pixel` degrees; its reciprocal is
  // what gets passed on.
  await OMap.setMapScale(1 / scaleAt(pixel, crs))
  await OMap.saveMapName('Land')
  await persistor.restored
  // Taken before the dispatches and awaited after them, so `make` ends only when that call is
  // done.
  const keep = persistor.keepChanges()
  GLOBAL.Type = module as typeof GLOBAL.Type
  // Points to the map saved just above as 'Land', so the saving has to come first.
  await store.dispatch(openMap({ name: 'Land', path: `${account}/Map/Land.xml` }))
  await store.dispatch(setAgreeToProtocol(true))
  await store.dispatch(setLanguage('EN', true))
  await keep()
}

/** All objects of a dataset as they are stored, each with its area in m² or its length in m. */
async function read(file: string, dataset: string) {
  const session = await engine()
  const { data } = session
  const ref = { path: `${account}/${file}`, dataset }
  // Opened under an alias of its own, apart from the 'Field' that `make` uses.
  await session.openDatasource('Kept', ref.path)
  // Reads a single page, so at most 100 objects are returned. The first column holds the ids.
  const { rows } = await data.records(ref, { page: 0, size: 100 })
  const features = await data.features(
    ref,
    rows.map(([id]) => Number(id)),
  )
  return features.map(({ geometry, text, style }) => ({ geometry, text, style, size: sizeOf(geometry) }))
}

/**
 * Picks the measure by the geometry: area for a region, length for a single line. Anything else,
 * such as a point or null, gives 0.
 */
function sizeOf(geometry: Geometry | null): number {
  if (geometry && isRegion(geometry)) return regionArea(geometry)
  return geometry?.type === 'LineString' ? lineLength(geometry.coordinates) : 0
}

const land = { make, read, pixel }
export type Land = typeof land
Object.assign(globalThis, { land })
