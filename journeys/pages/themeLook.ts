/*
 * Puts a global `themes` on the page that shows one object theme at a time on data of known places
 * and values. `open` comes first, as it writes the datasource that `show` looks its datasets up
 * in. `show` builds a fresh document with a single themed layer and waits until it is drawn. After
 * that `moveTo` shifts the picture, and `touched` asks the same view what lies at given places.
 */
import { engine } from '../../src/bridge/engine'
import { FieldType } from '../../src/engine/codes/FieldType'
import type { Feature } from '../../src/engine/data/types'
import { defaultStyle } from '../../src/engine/document/defaultStyle'
import { newLayer } from '../../src/engine/document/newLayer'
import { newMap } from '../../src/engine/document/newMap'
import type { MapDocument } from '../../src/engine/document/types'
import { webMercator } from '../../src/engine/geometry/crs'
import type { Geometry } from '../../src/engine/geometry/types'
import type { ObjectTheme } from '../../src/engine/theme/types'
import { showMap } from './parts/showMap'

const path = '/Quorvi/User/Customer/Data/Datasource/Themes.pqb'
/** One map unit is one layout unit, counted from the middle of the screen and upwards. */
const view = { center: [0, 0], scale: (96 / 25.4) * 1000, angle: 0, slant: 0 }
const text = { ...defaultStyle(0).text, size: 8, color: '#000000' }

/**
 * A square of 200 units around (0, y). `block(120)` reaches from 20 to 220 and `block(-120)` from
 * -220 to -20, which leaves 40 units free between them.
 */
const block = (y: number): Geometry => {
  const corners = [
    [-100, -100],
    [100, -100],
    [100, 100],
    [-100, 100],
    [-100, -100],
  ]
  return { type: 'Polygon', coordinates: [corners.map(([x, up]) => [x!, up! + y])] }
}
const point = (x: number, y: number): Geometry => ({ type: 'Point', coordinates: [x, y] })

/** A block with 400 people above one with 100. Their names leave no gaps, so that a look at one pixel tells their colour. */
const blocks: Omit<Feature, 'id'>[] = [
  { geometry: block(120), values: { NAME: '████', POP: 400, MEN: 200, WOMEN: 200 } },
  { geometry: block(-120), values: { NAME: '████', POP: 100, MEN: 50, WOMEN: 50 } },
]
/** Forty points on one place above a single one. */
const points = [...Array.from({ length: 40 }, () => point(0, 120)), point(0, -120)]

const themes = {
  text,

  async open() {
    await showMap()
    // `openDatasource` is taken off the session and called on its own, so it must not depend on
    // `this`.
    const { data, openDatasource } = await engine()
    await data.createDatasource(path)
    await openDatasource('Themes', path)
    const numbers = ['POP', 'MEN', 'WOMEN'].map((name) => ({
      ...{ name, caption: name, type: FieldType.INT32, length: 0 },
      ...{ required: false, defaultValue: null, system: false },
    }))
    // Copies the settings of the first number field and changes only its names and type.
    const name = { ...numbers[0]!, name: 'NAME', caption: 'NAME', type: FieldType.TEXT }
    const common = { crs: webMercator, fields: [name, ...numbers] }
    await data.createDataset(path, { ...common, name: 'Blocks', type: 5 }, blocks)
    // The points get the same four fields as the blocks, but no values in them.
    const places = points.map((geometry) => ({ geometry, values: {} }))
    await data.createDataset(path, { ...common, name: 'Points', type: 1 }, places)
  },

  async moveTo(center: number[]) {
    const { view } = await engine()
    view!.moveTo({ center })
    await view!.drawn()
  },

  /** The blocks that a fingertip finds in the picture at each place, 1 above 2. */
  async touched(places: number[][]): Promise<number[][]> {
    const { view } = await engine()
    const found = await Promise.all(places.map((place) => view!.hitsAt(place, 0)))
    // Joins the hits of all layers into one list of ids for each place, in the order of the places
    // asked for. A place without hits gives an empty list.
    return found.map((layers) => [...layers.values()].flatMap(({ hits }) => hits.map(({ id }) => id)))
  },

  // `place` overrides single parts of the common view, such as its angle, and the rest stays as it
  // is above.
  async show(dataset: 'Blocks' | 'Points', theme: ObjectTheme, place: Partial<MapDocument['view']> = {}) {
    const session = await engine()
    const map = newMap('Themes')
    const { datasets } = await session.data.datasource(path)
    const layer = newLayer(map, 'Themes', datasets.find(({ name }) => name === dataset)!)
    if (layer.kind !== 'vector') throw new Error('These are objects')
    // The whole document is replaced, so no layer or theme of an earlier call remains.
    session.replace({
      ...map,
      datasources: [{ alias: 'Themes', server: path, engineType: 219 }],
      layers: [{ ...layer, theme }],
      view: { ...view, ...place },
    })
    await session.view!.drawn()
  },
}
export type ThemeLookPage = typeof themes
;(window as unknown as { themes: ThemeLookPage }).themes = themes
