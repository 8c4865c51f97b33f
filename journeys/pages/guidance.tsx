/*
 * Lays out two crossing roads and a two-floor mall, shows them on a map with the route widgets
 * above it, and puts `guidance` on the window for callers outside the page. `open` has to come
 * first, because it makes the datasources, the road network and the view on which a route rests.
 * `findRoute` then starts the outdoor leg and spreads the result over GLOBAL, `routeOnMap` and the
 * widgets. `lookThrough` adds the lens pages and goes to the one for navigation. The legs,
 * datasets and places are constants shared by these methods, so a coordinate changed in one spot
 * moves both the data and the route.
 */
import { createRoot } from 'react-dom/client'
import { Provider } from 'react-redux'
import { ToastHost } from '../../src/app/ToastHost'
import { OMap, OVMapView } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import { native } from '../../src/bridge/registry'
import { DatasetType } from '../../src/engine/codes/DatasetType'
import { FieldType } from '../../src/engine/codes/FieldType'
import { plainField } from '../../src/engine/data/plainField'
import { newLayer } from '../../src/engine/document/newLayer'
import { newMap } from '../../src/engine/document/newMap'
import { wgs84 } from '../../src/engine/geometry/crs'
import { type LanguageCode, loadLanguage } from '../../src/language'
import { takeCamera } from '../../src/platform/camera'
import { findLeg } from '../../src/screens/navigation/findLeg'
import { showRoute } from '../../src/screens/navigation/guidance'
import type { NavigationLeg } from '../../src/screens/navigation/plannedRoute'
import { RouteWidgets } from '../../src/screens/navigation/RouteWidgets'
import { routeOnMap } from '../../src/screens/navigation/routeOnMap'
import { store } from '../../src/store'
import { GLOBAL } from '../../src/utils/GLOBAL'
import { NavigationService } from '../../src/utils/navigation/NavigationService'
import { openLensPages } from './parts/lensPages'

const folder = '/Quorvi/User/Customer/Data/Datasource'
const text = (name: string) => plainField(name, FieldType.TEXT)
/**
 * The field values come first, so that the positions can follow as a rest parameter, as in `line({
 * floor: 'F1' }, door, lift)`.
 */
const line = (values: Record<string, string>, ...coordinates: number[][]) => ({
  geometry: { type: 'LineString' as const, coordinates },
  values,
})
const point = (values: Record<string, string>, coordinates: number[]) => ({
  geometry: { type: 'Point' as const, coordinates },
  values,
})
/**
 * Door and lift share a latitude, lift and shop a longitude. The way on F1 therefore runs 0.0006°
 * east and the way on F2 0.0002° north, and they have only the lift's place in common.
 */
const [door, lift, shop] = [
  [10.0052, 50.0033],
  [10.0058, 50.0033],
  [10.0058, 50.0035],
]
/**
 * The first corner is repeated at the end to close the ring. The door, at longitude 10.0052, lies
 * on its western side.
 */
const outline = [
  [10.0052, 50.003],
  [10.006, 50.003],
  [10.006, 50.0036],
  [10.0052, 50.0036],
  [10.0052, 50.003],
]
/**
 * The three indoor datasets have the same fields, though a feature fills only those it needs: a
 * floor has no `kind`, and the street door has no `shaft`.
 */
const indoorFields = ['floor', 'kind', 'shaft'].map(text)

/** Two roads that cross, and beside the second one a mall with a lift to its upper floor. */
const datasets = {
  Town: [
    {
      name: 'Roads',
      type: DatasetType.LINE,
      fields: [text('RoadName')],
      features: [
        line({ RoadName: 'Main Street' }, [10, 50], [10.01, 50]),
        line({ RoadName: 'Oak Avenue' }, [10.005, 49.995], [10.005, 50.005]),
      ],
    },
  ],
  Mall: [
    {
      name: 'Indoor floors',
      type: DatasetType.REGION,
      fields: indoorFields,
      features: ['F1', 'F2'].map((floor) => ({
        geometry: { type: 'Polygon' as const, coordinates: [outline] },
        values: { floor },
      })),
    },
    {
      name: 'Indoor ways',
      type: DatasetType.LINE,
      fields: indoorFields,
      features: [line({ floor: 'F1' }, door, lift), line({ floor: 'F2' }, lift, shop)],
    },
    {
      name: 'Indoor points',
      type: DatasetType.POINT,
      fields: indoorFields,
      features: [
        point({ floor: 'F1', kind: 'street door' }, door),
        ...['F1', 'F2'].map((floor) => point({ floor, kind: 'lift', shaft: 'L1' }, lift)),
      ],
    },
  ],
}

/**
 * Used both in the outdoor leg and as the current dataset in `findRoute`, so that the two name the
 * same network.
 */
const roads = { datasourceName: 'Town', datasetName: 'town_Network', modelFileName: 'town' }
/**
 * Starts on Main Street, 0.001° from its western end. The roads cross at 10.005, 50, and the door
 * lies 0.0002° east of Oak Avenue, so the end isn't on a road itself.
 */
const outdoorLeg: NavigationLeg = {
  ...roads,
  startX: 10.001,
  startY: 50,
  endX: door[0],
  endY: door[1],
  isIndoor: false,
  hasNaved: true,
}
/**
 * Begins exactly where the outdoor leg ends, at the door, so the two join without a gap. The
 * floors differ, and the points that link F1 with F2 are the two of kind 'lift' with the shaft
 * 'L1'.
 */
const indoorLeg: NavigationLeg = {
  datasourceName: 'Mall',
  startX: door[0],
  startY: door[1],
  startFloor: 'F1',
  endX: shop[0],
  endY: shop[1],
  endFloor: 'F2',
  isIndoor: true,
  hasNaved: false,
}

/** The map of those who navigate, with a route found as the planner does it. */
const guidance = {
  /** Whether the map has the whole screen, as the screen was told. */
  isFull: false,

  // The data is written before the network is built, and the view is mounted before the document
  // is put into the session. To be called once per page, before `findRoute`.
  async open(language: LanguageCode = 'EN') {
    const session = await engine()
    await loadLanguage(language)
    GLOBAL.language = language
    let map = { ...newMap('Town'), crs: wgs84 }
    // A key serves as the alias and as the file name: 'Town' is kept in Town.pqb and opened as
    // 'Town'.
    for (const [alias, all] of Object.entries(datasets)) {
      const path = `${folder}/${alias}.pqb`
      await session.data.createDatasource(path)
      await session.openDatasource(alias, path)
      // Splits the features off, so that `spec` is left with name, type and fields, which is what
      // both the new dataset and the new layer are made from.
      for (const { features, ...spec } of all) {
        await session.data.createDataset(path, { ...spec, crs: wgs84 })
        await session.data.append({ path, dataset: spec.name }, features)
        // `newLayer` is given the map as it has grown so far, so the layers have to be added one
        // after another. They end in the order Roads, Indoor floors, Indoor ways, Indoor points.
        map = { ...map, layers: [...map.layers, newLayer(map, alias, spec)] }
      }
    }
    // Reads the dataset 'Roads', so it can run only after the loop has appended the two streets.
    await OMap.buildOutdoorNetwork({
      sourceDatasourceName: 'Town',
      sourceDatasetName: 'Roads',
      datasourceName: 'Town',
      filePath: `${folder}/town.onm`,
    })
    document.head.insertAdjacentHTML('beforeend', '<meta name="viewport" content="width=device-width">')
    document.body.innerHTML = '<div id="root" style="position:fixed;inset:0;display:flex"></div>'
    // Stands in for the map's screen with the one method given here. It writes to `guidance`
    // itself, where a caller can read `isFull` afterwards.
    const screen = { showFullMap: (full: boolean) => Object.assign(guidance, { isFull: full }) }
    // Resolves when the map view hands over its instance. Without this wait `session.view` below
    // might not be there yet.
    await new Promise((shown) =>
      createRoot(document.getElementById('root')!).render(
        <Provider store={store}>
          <OVMapView onGetInstance={shown} />
          <RouteWidgets mapScreen={screen as never} />
          <ToastHost />
        </Provider>,
      ),
    )
    // `map` was only built up locally until now. The centre lies between the start at 10.001 and
    // the door at 10.0052, and waiting for `drawn` lets a caller look at the picture at once.
    session.replace({ ...map, view: { center: [10.004, 50.001], scale: 8000, angle: 0, slant: 0 } })
    await session.view!.drawn()
  },

  /** Over the roads to the door of the mall; with two legs on to a shop upstairs. */
  async findRoute(legs: 1 | 2 = 1) {
    // The leg is started before a way is sought between its ends.
    await OMap.startNavigation(outdoorLeg)
    const { startX, startY, endX, endY } = outdoorLeg
    // Stops here when there is no way, before any state that tells of a route has been set.
    if (!(await OMap.beginNavigation(startX, startY, endX, endY))) throw new Error('No way was found')
    // With one leg the list stays empty and the goal is the mall. With two it holds the outdoor
    // leg and then the indoor one, in the order in which they are walked.
    Object.assign(GLOBAL, {
      STARTNAME: 'Main Street 1',
      ENDNAME: legs === 1 ? 'Mall' : 'Shop in the mall',
      CURRENT_NAV_MODE: 'OUTDOOR',
      NAV_PARAMS: legs === 1 ? [] : [outdoorLeg, indoorLeg],
    })
    // Spreads what is already there, so that only the current dataset changes.
    routeOnMap.setNavigationDatas({
      ...routeOnMap.getNavigationDatas(),
      currentDataset: { ...roads, name: 'town', isIndoor: false },
    })
    // Path and length are asked for after `beginNavigation` has succeeded, since they describe the
    // way it found.
    routeOnMap.changeNavPathInfo({
      path: await OMap.getPathInfos(false),
      pathLength: await OMap.getNavPathLength(false),
    })
    // Comes last, when the names, the legs and the path are in place.
    showRoute(true)
  },

  /** The way on the ground of the camera's picture. `params` say where one stands inside a building. */
  async lookThrough(params?: { point: { x: number; y: number }; floorID: string }) {
    // With a place inside the building the indoor leg is found first. Without one, whatever route
    // was there before stays.
    if (params) await findLeg(indoorLeg)
    // Has to finish before `navigate`, because it mounts the container that hands its navigator to
    // `NavigationService`.
    await openLensPages()
    NavigationService.navigate('ARNavigationView', { ...params })
  },

  /** Another application takes the camera. */
  loseCamera: () => takeCamera(() => {}),

  /** Simulated trips go so many times faster. */
  hurry: (haste: number) => native('OMap').hurryGuide(haste),
  floor: () => OMap.getCurrentFloorID(),
  registry: () => GLOBAL,
}
export type GuidancePage = typeof guidance
Object.assign(window, { guidance })
