/*
 * Prepares a map whose layers lie in two kinds of coordinate system and reads stored coordinates
 * back. One half writes a datasource, adds each dataset as a layer, saves the map and opens it
 * through the store; the other opens the same datasource under a second alias and reports what it
 * holds. Both share the server path and are reached through the global plan object, and reading
 * needs the datasource to have been made before.
 */
import { DatasetType, OMap } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import { unknownSystem } from '../../src/engine/geometry/crs'
import { Systems } from '../../src/engine/geometry/systems/Systems'
import type { CoordinateSystem, Geometry, Position } from '../../src/engine/geometry/types'
import { openMap, persistor, setAgreeToProtocol, setLanguage, store } from '../../src/store'
import { GLOBAL } from '../../src/utils/GLOBAL'

const account = '/Quorvi/User/Customer/Data'
const server = `${account}/Datasource/Site.pqb`
/**
 * The large offsets added to the houses below are coordinates in the system with this code, so the
 * code and the offsets have to change together.
 */
const gaussKruger = 31467

/** Houses along a street, in metres from a church tower. */
const houses = (way: (place: Position) => Position): Geometry[] =>
  [0, 1, 2, 3, 4, 5].map((n) => {
    // Three houses stand in each of two rows, 30 m apart from corner to corner. House 4 starts at
    // 30, 40 and, being 15 + 4 m deep, ends at 50, 59; no two houses have the same area.
    const [left, bottom] = [(n % 3) * 30, n < 3 ? 0 : 40]
    const ring = [
      [left, bottom],
      [left, bottom + 15 + n],
      [left + 20, bottom + 15 + n],
      [left + 20, bottom],
      [left, bottom],
    ]
    return { type: 'Polygon', coordinates: [ring.map(way)] }
  })

/** The guest's map "Site": a plan without a place on the earth, and the same houses in a national grid. */
async function make(module: string, language: 'EN' | 'FR' | 'AR' = 'EN'): Promise<void> {
  const session = await engine()
  const grid = (await Systems.open()).ofCode(gaussKruger)!
  await session.data.createDatasource(server)
  await session.openDatasource('Site', server)
  // The dataset must exist before its layer is added, and the layer finds it through the alias
  // Site opened above.
  const add = async (name: string, type: 1 | 5 | 149, crs: CoordinateSystem, shapes: Geometry[]) => {
    const features = shapes.map((geometry) => ({ geometry, values: {} }))
    await session.data.createDataset(server, { name, type, crs }, features)
    await OMap.addLayers([name], 'Site')
  }
  const point = (...coordinates: Position): Geometry => ({ type: 'Point', coordinates })
  await add(
    'Houses',
    DatasetType.REGION,
    grid,
    houses(([x, y]) => [3500000 + x, 5540407 + y]),
  )
  await add(
    'Plan',
    DatasetType.REGION,
    unknownSystem,
    houses((place) => place),
  )
  // The first hydrant and the valve stand inside house 0, which covers 0 to 20 by 0 to 15. The
  // second hydrant, at 10, 20, lies in the gap before the next row at 40.
  await add('Hydrants', DatasetType.POINT, unknownSystem, [point(5, 5), point(10, 20)])
  await add('Valves', DatasetType.POINT, unknownSystem, [point(10, 10)])
  await add('Drawing', DatasetType.CAD, unknownSystem, [point(1, 1)])
  await OMap.saveMapName('Site')
  // Waiting for the restored state keeps it from landing on top of what is dispatched below. The
  // function from keepChanges is called only after the last dispatch.
  await persistor.restored
  const keep = persistor.keepChanges()
  GLOBAL.Type = module as typeof GLOBAL.Type
  await store.dispatch(openMap({ name: 'Site', path: `${account}/Map/Site.xml` }))
  await store.dispatch(setAgreeToProtocol(true))
  await store.dispatch(setLanguage(language, true))
  await keep()
}

/** Where the points of a dataset are stored, and in which system. */
async function read(dataset: string) {
  const session = await engine()
  await session.openDatasource('Kept', server)
  const { crs } = await session.data.dataset({ path: server, dataset })
  // Only the features with ids 1 and 2 are asked for, and one without geometry gives undefined as
  // its place.
  const features = await session.data.features({ path: server, dataset }, [1, 2])
  return { system: crs.name, places: features.map(({ geometry }) => geometry?.coordinates) }
}

const plan = { make, read }
export type Plan = typeof plan
Object.assign(globalThis, { plan })
