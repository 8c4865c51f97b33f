/*
 * Writes vector and raster datasets into one datasource and lets a caller show any choice of them
 * as layers, stacked, grouped or with another marker. `open` has to run first: it stores the data,
 * mounts the view and fills the shared `map` with one layer for each dataset. `show` then picks
 * from `map` through `layerOf` and replaces the session's document, so what one call shows doesn't
 * carry over to the next. Because a map unit is a layout unit, the coordinates below can be read
 * as places on the screen, counted from its middle.
 */
import { createRoot } from 'react-dom/client'
import { OCartography, OMap, OVMapView } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import { type DatasetKind, DatasetType } from '../../src/engine/codes/DatasetType'
import type { Feature, RasterClass } from '../../src/engine/data/types'
import { defaultStyle } from '../../src/engine/document/defaultStyle'
import { newLayer } from '../../src/engine/document/newLayer'
import { newMap } from '../../src/engine/document/newMap'
import type { Style } from '../../src/engine/document/style'
import type { MapDocument, MapLayer } from '../../src/engine/document/types'
import { webMercator } from '../../src/engine/geometry/crs'
import { files } from '../../src/platform/files/files'

const path = '/Quorvi/User/Customer/Data/Datasource/Look.pqb'
const red = '#FF0000'

/** One map unit is one layout unit, counted from the middle of the screen and upwards. */
const view = { center: [0, 0], scale: (96 / 25.4) * 1000, angle: 0, slant: 0 }

/** Where the world ends and begins. */
const edge = 20037508.342789244

/**
 * One closed ring inside the outer list that a polygon's coordinates need. `half` is half a side,
 * so 50 gives a square 100 units wide.
 */
const square = (x: number, y: number, half: number) => [
  [
    [x - half, y - half],
    [x + half, y - half],
    [x + half, y + half],
    [x - half, y + half],
    [x - half, y - half],
  ],
]

/**
 * The text carries its own style with the object, so red and blue words can lie in the same
 * dataset.
 */
const text = (x: number, y: number, words: string, color: string) => ({
  geometry: { type: 'Point' as const, coordinates: [x, y] },
  text: words,
  style: { text: { color, size: 8, outline: false, bold: true } },
  values: {},
})

/**
 * The defaults supply whatever `plain` doesn't set, and the text style is taken over whole.
 */
const usual = defaultStyle(0)
/**
 * Full opacity keeps the fill in its exact colour, whatever lies below it.
 */
const plain: Style = {
  marker: { ...usual.marker, color: red, size: 12 },
  line: { ...usual.line, color: red, width: 4 },
  fill: { ...usual.fill, color: red, opacity: 1 },
  text: usual.text,
}

/**
 * Marks, Lines and Regions lie apart, at heights 0, -80 and 120. Ponds share the middle of Regions
 * but are 40 wide instead of 100, so a rim of 30 stays visible around them. Crowd and Plots repeat
 * one object 1600 times at the same place. Strait has its ends 100 units inside the two edges of
 * the world: 200 apart across the edge, yet almost the whole width apart by their numbers.
 */
const objects: [name: string, type: DatasetKind, features: Omit<Feature, 'id'>[]][] = [
  ['Marks', DatasetType.POINT, [{ geometry: { type: 'Point', coordinates: [0, 0] }, values: {} }]],
  [
    'Lines',
    DatasetType.LINE,
    [
      {
        geometry: {
          type: 'LineString',
          coordinates: [
            [-100, -80],
            [100, -80],
          ],
        },
        values: {},
      },
    ],
  ],
  [
    'Regions',
    DatasetType.REGION,
    [{ geometry: { type: 'Polygon', coordinates: square(0, 120, 50) }, values: {} }],
  ],
  [
    'Ponds',
    DatasetType.REGION,
    [{ geometry: { type: 'Polygon', coordinates: square(0, 120, 20) }, values: {} }],
  ],
  [
    'Crowd',
    DatasetType.POINT,
    Array.from({ length: 1600 }, () => ({
      geometry: { type: 'Point' as const, coordinates: [0, 0] },
      values: {},
    })),
  ],
  [
    'Plots',
    DatasetType.REGION,
    Array.from({ length: 1600 }, () => ({
      geometry: { type: 'Polygon' as const, coordinates: square(0, 120, 50) },
      values: {},
    })),
  ],
  [
    'Strait',
    DatasetType.LINE,
    [
      {
        geometry: {
          type: 'LineString',
          coordinates: [
            [edge - 100, -80],
            [100 - edge, -80],
          ],
        },
        values: {},
      },
    ],
  ],
  ['Names', DatasetType.TEXT, [text(-40, 130, 'MMM', '#0000FF')]],
  ['Words', DatasetType.TEXT, [text(0, 0, 'MMMMMM', red), text(30, -8, 'MMMMMM', '#0000FF')]],
]

/** Two cells side by side, band by band. */
const pictures: [
  name: string,
  type: DatasetKind,
  left: number,
  cells: [number, number][],
  classes?: RasterClass[],
][] = [
  ['Heights', DatasetType.GRID, -150, [[-500, 2500]]],
  [
    'Photo',
    DatasetType.IMAGE,
    50,
    [
      [255, 0],
      [0, 0],
      [0, 0],
    ],
  ],
  [
    // The last ones say how much is seen.
    'Glass',
    DatasetType.IMAGE,
    50,
    [
      [255, 0],
      [0, 0],
      [0, 255],
      [127, 51],
    ],
  ],
  [
    'Tints',
    DatasetType.GRID,
    50,
    [[1, 2]],
    [
      { value: 1, color: '#0000FF7F', name: '' },
      { value: 2, color: '#FF0000', name: '' },
    ],
  ],
  [
    'Bands',
    DatasetType.GRID,
    50,
    [
      [255, 0],
      [0, 0],
      [0, 255],
      [0, 0],
    ],
  ],
  ['Cover', DatasetType.GRID, 50, [[3, 4]], [{ value: 3, color: red, name: 'Moor' }]],
]

/**
 * Filled by `open` and then only read. `show` and `layerOf` make copies, so the layers in here
 * stay as they were made.
 */
let map: MapDocument

/** A map of every kind of layer, all in pure red, so that every change of colour is seen at its place. */
const look = {
  OMap,
  OCartography,
  engine,
  files,

  // Also used by `open`, but can be called alone for a view without any of this data. It ends when
  // the view hands over its instance.
  async showView() {
    document.head.insertAdjacentHTML('beforeend', '<meta name="viewport" content="width=device-width">')
    document.body.innerHTML = '<div id="frame" style="position:fixed;inset:0;display:flex"></div>'
    await new Promise((shown) =>
      createRoot(document.getElementById('frame')!).render(<OVMapView onGetInstance={shown} />),
    )
  },

  // The data comes first, then the view, then the layers in `map`. Nothing is shown until `show`
  // is called.
  async open() {
    const session = await engine()
    const { data } = session
    await data.createDatasource(path)
    await session.openDatasource('Look', path)
    for (const [name, type, features] of objects) {
      await data.createDataset(path, { name, type, crs: webMercator })
      await data.append({ path, dataset: name }, features)
    }
    for (const [name, type, left, cells, classes] of pictures) {
      // A picture is 100 by 50 units, so its two cells are squares of 50. Heights covers -150 to
      // -50 and the others 50 to 150, where they would cover each other if shown together.
      const bounds = { left, right: left + 100, bottom: -220, top: -170 }
      const size = { width: 2, height: 1 }
      // An image counts three bands even when a fourth row says how much is seen, as in Glass. A
      // grid counts its rows: one for Heights, four for Bands.
      const bands = type === DatasetType.IMAGE ? 3 : cells.length
      await data.createRaster(path, { ...size, name, type, crs: webMercator, bounds, bands, classes })
      const window = { ...size, column: 0, row: 0 }
      // The whole raster is written in one window, with an array of two numbers for each band.
      await data.writeRaster(
        { path, dataset: name },
        window,
        cells.map((band) => Float32Array.from(band)),
      )
    }
    await look.showView()
    map = { ...newMap('Look'), datasources: [{ alias: 'Look', server: path, engineType: 219 }], view }
    // Goes by what the datasource lists, not by the constants above, so objects and pictures get
    // their layers in the same loop.
    for (const dataset of (await data.datasource(path)).datasets) {
      const layer = newLayer(map, 'Look', dataset)
      // Ponds are blue, because red on the red Regions couldn't be told apart.
      const style = dataset.name === 'Ponds' ? { ...plain, fill: { ...plain.fill, color: '#0000FF' } } : plain
      // Only vector layers take the plain style; the others keep what `newLayer` gave them.
      map = { ...map, layers: [...map.layers, layer.kind === 'vector' ? { ...layer, style } : layer] }
    }
  },

  /** Shows these layers, the first on top. */
  async show(layers: Wanted[], settings: Partial<MapDocument['settings']> = {}, angle = 0) {
    const session = await engine()
    // Starts from `map` and `view` each time, so settings or an angle of an earlier call are gone
    // unless they are given again.
    session.replace({
      ...map,
      layers: layers.map(layerOf),
      view: { ...view, angle },
      settings: { ...map.settings, ...settings },
    })
    // Lets the caller read the picture's colours as soon as this has ended.
    await session.view!.drawn()
  },
}

/** A layer by its name, with another marker, or a group. */
export type Wanted =
  | string
  | { name: string; symbol: number }
  | { layers: Wanted[]; opacity?: number; minScale?: number; visible?: boolean }

/**
 * Calls itself for the members of a group and for the name in a marker request, so groups can lie
 * within groups.
 */
function layerOf(wanted: Wanted): MapLayer {
  // Layers are named after dataset and alias: 'Marks' is looked up as 'Marks@Look'. The name must
  // be one from the lists above.
  if (typeof wanted === 'string') return map.layers.find((layer) => layer.name === `${wanted}@Look`)!
  if ('layers' in wanted) {
    const group = { kind: 'group', name: 'Group', caption: 'Group', visible: true, opacity: 1 } as const
    // What is wanted overrides the defaults, so `opacity: 0.5` wins over 1. `layers` has to come
    // after the spread, or the bare names would replace the layers found for them.
    return { ...group, minScale: 0, maxScale: 0, ...wanted, layers: wanted.layers.map(layerOf) }
  }
  const layer = layerOf(wanted.name)
  if (layer.kind !== 'vector') throw new Error(`${wanted.name} has no markers`)
  // Copies each level down to the marker, so the new symbol doesn't get into the shared `map`.
  return { ...layer, style: { ...layer.style, marker: { ...layer.style.marker, symbol: wanted.symbol } } }
}

export type LookPage = typeof look
;(window as unknown as { look: LookPage }).look = look
