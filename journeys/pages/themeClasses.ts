/*
 * Puts the bridge's theme classes and the engine on the page as the global `themes`, together with
 * data to try them on. `open` shows a map and writes a datasource that holds one region dataset
 * and one raster. `middles` then tells at which pixels to look for the result. It takes for
 * granted that the engine has a view, so a map has to be shown before.
 */
import { OCartography, OMap, OThemeCartography } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import { FieldType } from '../../src/engine/codes/FieldType'
import { plainField } from '../../src/engine/data/plainField'
import { wgs84 } from '../../src/engine/geometry/crs'
import { showMap } from './parts/showMap'

const path = '/Quorvi/User/Customer/Data/Datasource/Field.pqb'
/**
 * The ring of a unit square, closed by repeating its first corner.
 */
const square = (left: number, bottom: number) => [
  [left, bottom],
  [left + 1, bottom],
  [left + 1, bottom + 1],
  [left, bottom + 1],
  [left, bottom],
]

/** Four regions in a row, with a grid of four cells below them. */
const themes = {
  OCartography,
  OMap,
  OThemeCartography,
  engine,

  async open() {
    await showMap()
    const session = await engine()
    await session.data.createDatasource(path)
    await session.openDatasource('Field', path)
    const fields = [plainField('Soil', FieldType.TEXT), plainField('POP', FieldType.INT32)]
    await session.data.createDataset(path, { name: 'Fields', type: 5, crs: wgs84, fields })
    // The index of a row is the left edge of its region: "Clay", at index 1, covers x 1 to 2 and y
    // 1 to 2. The last region has null in both fields.
    const features = [
      ['Sand', 10],
      ['Clay', 20],
      ['Sand', 90],
      [null, null],
    ].map(([Soil, POP], place) => ({
      geometry: { type: 'Polygon' as const, coordinates: [square(place, 1)] },
      values: { Soil: Soil!, POP: POP! },
    }))
    await session.data.append({ path, dataset: 'Fields' }, features)
    const bounds = { left: 0, bottom: 0, right: 4, top: 1 }
    const grid = { name: 'Height', type: 83 as const, crs: wgs84, bounds, width: 4, height: 1, bands: 1 }
    await session.data.createRaster(path, grid)
    const cells = [Float32Array.of(1, 2, 9, Number.NaN)]
    await session.data.writeRaster(
      { path, dataset: 'Height' },
      { column: 0, row: 0, width: 4, height: 1 },
      cells,
    )
  },

  /** Where the middles of the regions are on the screen, or those of the cells. */
  async middles(row: 'regions' | 'cells') {
    const { view } = await engine()
    await view!.drawn()
    // The regions lie between y 1 and 2 and the cells between 0 and 1, hence 1.5 and 0.5.
    return [0.5, 1.5, 2.5, 3.5].map((x) => view!.toScreen([x, row === 'regions' ? 1.5 : 0.5]))
  },
}

export type ThemesPage = typeof themes
;(window as unknown as { themes: ThemesPage }).themes = themes
