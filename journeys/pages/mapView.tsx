/*
 * Shows one red parcel, stored in another coordinate system than the map's, in a map view that is
 * told which of its edges are covered. `open` makes the data, the view and the shared `map`, and
 * the other methods need it to have run. `show` and `showOnline` replace the session's document
 * with a variation of `map`, while `float` puts a second, small map over the page and leaves the
 * document alone.
 */
import { createRoot } from 'react-dom/client'
import {
  EngineType,
  EventConst,
  type MapSuspensionHandle,
  OMap,
  OMapSuspension,
  OVMapSuspension,
  OVMapView,
} from '../../src/bridge/EngineBridge'
import { engine, setTileSettings } from '../../src/bridge/engine'
import { mapTiles } from '../../src/constants/mapTiles'
import { newLayer, newTileLayer } from '../../src/engine/document/newLayer'
import { newMap } from '../../src/engine/document/newMap'
import type { MapDocument } from '../../src/engine/document/types'
import { Systems } from '../../src/engine/geometry/systems/Systems'

const path = '/Field.pqb'
/** Around the middle of the map, 100 m wide, in a system that the map doesn't have. */
const [east, north] = [447_854.531, 4_416_836.352]
/**
 * Offsets in metres from the parcel's middle, closed by repeating the first corner.
 */
const corners = [
  [-50, -50],
  [50, -50],
  [50, 50],
  [-50, 50],
  [-50, -50],
]
/**
 * Moves the offsets to their place: the first corner becomes 447804.531, 4416786.352.
 */
const ring = corners.map(([x, y]) => [east + x, north + y])

/**
 * The starting point of each variation. It is set once, at the end of `open`.
 */
let map: MapDocument
/** What would lie over the edges of the map. */
const covered = { top: 60, right: 90, bottom: 200 }

/** A red parcel on a white map, in the frame that the application's screens have. */
const mapView = {
  OMap,
  OMapSuspension,
  covered,
  EventConst,
  engine,

  async open() {
    const session = await engine()
    await session.data.createDatasource(path)
    await session.openDatasource('Field', path)
    // EPSG 32650 is UTM zone 50 north, which counts in metres. The parcel is stored in it and has
    // to be projected to appear on the map.
    const crs = (await Systems.open()).ofCode(32650)!
    await session.data.createDataset(path, { name: 'Parcels', type: 5, crs })
    await session.data.append({ path, dataset: 'Parcels' }, [
      { geometry: { type: 'Polygon', coordinates: [ring] }, values: {} },
    ])
    document.head.insertAdjacentHTML('beforeend', '<meta name="viewport" content="width=device-width">')
    document.body.innerHTML = '<div id="frame" style="position:fixed;inset:0;display:flex"></div>'
    // The view has to be mounted before the document is replaced below. `covered` is passed as a
    // function, so the view asks for the values when it needs them.
    await new Promise((shown) =>
      createRoot(document.getElementById('frame')!).render(
        <OVMapView onGetInstance={shown} covered={() => covered} />,
      ),
    )
    const empty = newMap('Field')
    const layer = newLayer(empty, 'Field', { name: 'Parcels', type: 5 })
    // Narrows the type, as only a vector layer has the line and fill that are changed next.
    if (layer.kind !== 'vector') throw new Error('Parcels are objects')
    const { line, fill } = layer.style
    // Keeps the other parts of the layer's style. The thin black outline sets the full red off
    // from the white ground.
    const red = {
      ...layer.style,
      line: { ...line, color: '#000000', width: 0.3 },
      fill: { ...fill, color: '#FF0000', opacity: 1 },
    }
    // The centre is given in the map's own system, so its numbers differ from `east` and `north`
    // although the place is about the same.
    map = {
      ...empty,
      datasources: [{ alias: 'Field', server: path, engineType: EngineType.PQB }],
      layers: [{ ...layer, style: red }],
      view: { center: [12_956_475.533, 4_851_421.175], scale: 2000, angle: 0, slant: 0 },
    }
    session.replace(map)
  },

  /** The same map, looked at and set otherwise. */
  async show(
    view: Partial<MapDocument['view']>,
    settings: Partial<MapDocument['settings']> = {},
    layer = {},
    crs: Partial<MapDocument['crs']> = {},
  ) {
    const session = await engine()
    // Builds on `map` and not on what is shown now, so a call with an empty view brings back the
    // first look. `layer` is laid over each layer of the map.
    session.replace({
      ...map,
      layers: map.layers.map((each) => ({ ...each, ...layer })),
      view: { ...map.view, ...view },
      settings: { ...map.settings, ...settings },
      crs: { ...map.crs, ...crs },
    })
    await session.view!.drawn()
  },

  /** A small map above the other one, with its middle there. */
  async float(point: { x: number; y: number }) {
    // Each call adds another frame. It fills the screen, but lets pointers through to the map
    // beneath.
    const frame = document.body.appendChild(document.createElement('div'))
    Object.assign(frame.style, { position: 'fixed', inset: '0', display: 'flex', pointerEvents: 'none' })
    await new Promise((shown) => {
      // React calls a ref with null when the component goes, hence the `?.`. On mounting, the
      // small map is made visible at the point.
      const ref = (handle: MapSuspensionHandle | null) => handle?.setVisible(true, point)
      createRoot(frame).render(<OVMapSuspension ref={ref} onGetInstance={shown} />)
    })
  },

  /** An online map and nothing else. */
  async showOnline() {
    const session = await engine()
    // The settings for tiles are handed over before a document that needs them is shown.
    setTileSettings(mapTiles)
    const link = { alias: 'World', server: '', engineType: 228 }
    // Replaces both datasources and layers, so the parcel isn't drawn here. The next `show` brings
    // it back, since `map` itself is unchanged.
    const online = { ...map, datasources: [link], layers: [newTileLayer(map, 'World', 'Standard')] }
    session.replace({ ...online, view: { ...map.view, center: [0, 4_000_000], scale: 50_000_000 } })
    await session.view!.drawn()
  },
}
export type MapViewPage = typeof mapView
;(window as unknown as { mapView: MapViewPage }).mapView = mapView
