/*
 * Plants a map with three plotted signs and leaves the application's state as if that map had just
 * been opened. `make` writes one CAD dataset through the engine session, puts it on the map, saves
 * the map under its name and only then tells the store. A script in the page reaches it through
 * the global `drill`.
 */
import { DatasetType, OMap } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import type { Feature } from '../../src/engine/data/types'
import { wgs84 } from '../../src/engine/geometry/crs'
import type { Line } from '../../src/engine/geometry/types'
import { badge } from '../../src/engine/plot/library/badge'
import { plotGeometry } from '../../src/engine/plot/plotGeometry'
import type { ShapeName } from '../../src/engine/plot/shapes'
import { openMap, persistor, setAgreeToProtocol, setLanguage, store } from '../../src/store'
import { GLOBAL } from '../../src/utils/GLOBAL'

const account = '/Quorvi/User/Customer/Data'
const red = '#C62828'

/**
 * A plus sign with arms 4 wide, reaching from 6 to 18 both ways and so centred in the box of 24.
 */
const cross = 'M10 6h4v4h4v4h-4v4h-4v-4h-4v-4h4z'
const engineOn = (x: number, y: number): Omit<Feature, 'id'> => ({
  geometry: { type: 'Point', coordinates: [x, y] },
  style: {
    marker: { color: red, size: 9 },
    plot: {
      library: 'Markers',
      code: 101,
      points: [1, 1],
      marker: { id: 101, name: 'Fire engine', box: 24, paths: badge('square', cross) },
    },
  },
  values: {},
})
/**
 * `points` are the few places that define the sign; `plotGeometry` works out the geometry from
 * them, and the style records the same shape name beside it.
 */
const formed = (shape: ShapeName, code: number, color: string, points: Line): Omit<Feature, 'id'> => ({
  geometry: plotGeometry({ shape }, points),
  style: { line: { color, width: 0.6 }, plot: { library: 'Lines and areas', code, points: [2, 50], shape } },
  values: {},
})

/** The guest's map "Drill": a fire engine in the south-west, an attack to the north, and a danger zone there. */
async function make(language: 'EN' | 'FR' | 'AR' = 'EN'): Promise<void> {
  const session = await engine()
  const server = `${account}/Datasource/Drill.pqb`
  await session.data.createDatasource(server)
  await session.openDatasource('Drill', server)
  const dataset = 'PlotEdit_Drill'
  await session.data.createDataset(server, { name: dataset, type: DatasetType.CAD, crs: wgs84 })
  await session.data.append({ path: server, dataset }, [
    formed('dangerZone', 705, '#D84300', [
      [0.004, 0.006],
      [0.006, 0.007],
    ]),
    formed('attack', 601, red, [
      [0, 0],
      [0.002, 0.0035],
      [0.0035, 0.005],
    ]),
    engineOn(-0.003, -0.001),
  ])
  // Finds the dataset by the alias "Drill", so the datasource must have been opened under it
  // before.
  await OMap.addLayers([dataset], 'Drill')
  await OMap.setMapCenter(0.002, 0.001)
  await OMap.setMapScale(1 / 24_000)
  await OMap.saveMapName('Drill')
  // Stored state has to be in before the dispatches below, or it could come in over them.
  await persistor.restored
  // Begun before the dispatches so that it covers them; the function it returns is awaited last,
  // and `make` doesn't end before that has finished.
  const keep = persistor.keepChanges()
  GLOBAL.Type = 'MAP_PLOTTING' as typeof GLOBAL.Type
  await store.dispatch(openMap({ name: 'Drill', path: `${account}/Map/Drill.xml` }))
  await store.dispatch(setAgreeToProtocol(true))
  await store.dispatch(setLanguage(language, true))
  await keep()
}

const drill = { make }
export type Drill = typeof drill
Object.assign(globalThis, { drill })
