/** The files must mean the same to other programs. GDAL's tools stand for them; without these nothing is checked. */
import { execFileSync, spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { home } from '../../../host/home.mjs'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { wgs84 } from '../geometry/crs'
import { Systems } from '../geometry/systems/Systems'
import type { Geometry } from '../geometry/types'
import { DataFiles } from './DataFiles'
import { CachedFile } from './formats/CachedFile'
import { deviceBytes } from './formats/deviceBytes'
import { readShapefile } from './formats/shapefile/readShapefile'
import { withDatasource } from './formats/withDatasource'
import { plainField } from './plainField'
import type { DataHandle } from './storage/DataHandle'
import { MemoryHandle } from './storage/MemoryHandle'
import { memoryStore } from './storage/memoryStore'

/**
 * A program that can't be started gives a null status here and no exception, so missing tools only
 * make this false.
 */
const isInstalled = ['ogr2ogr', 'gdalinfo'].every((tool) => spawnSync(tool, ['--version']).status === 0)
/** Tells what in a file is not as the format wants it. */
const validator = ['-m', 'osgeo_utils.samples.validate_gpkg']
/**
 * Where Python can't be started `stdout` is null, so this may be undefined as well as false. Both
 * skip what needs the validator.
 */
const hasValidator = spawnSync('/usr/bin/python3', [...validator, '-h']).stdout?.includes('validate_gpkg')
const utm = (await Systems.open()).ofCode(32632)!
/**
 * It has a definition but no code, so other programs can only know it when its projection is
 * written out in the file.
 */
const albers = {
  name: 'Albers',
  definition:
    '+proj=aea +lat_1=25 +lat_2=47 +lat_0=0 +lon_0=105 +x_0=0 +y_0=0 +ellps=krass +towgs84=15.8,-154.4,-82.3 +units=m +no_defs',
}
const path = '/Site.pqb'

/** Gives a field a title, as the format has it. */
const titles = [
  `CREATE TABLE gpkg_data_columns (table_name TEXT NOT NULL, column_name TEXT NOT NULL, name TEXT, title TEXT,
     description TEXT, mime_type TEXT, constraint_name TEXT, CONSTRAINT pk_gdc PRIMARY KEY (table_name, column_name),
     CONSTRAINT gdc_tn UNIQUE (table_name, name))`,
  `CREATE TABLE gpkg_data_column_constraints (constraint_name TEXT NOT NULL, constraint_type TEXT NOT NULL, value TEXT,
     min NUMERIC, min_is_inclusive BOOLEAN, max NUMERIC, max_is_inclusive BOOLEAN, description TEXT,
     CONSTRAINT gdcc_ntv UNIQUE (constraint_name, constraint_type, value))`,
  `INSERT INTO gpkg_extensions SELECT name, NULL, 'gpkg_schema', 'http://www.geopackage.org/spec121/#extension_schema',
     'read-write' FROM sqlite_master WHERE type = 'table' AND name LIKE 'gpkg_data_column%'`,
  "INSERT INTO gpkg_data_columns (table_name, column_name, title) VALUES ('Their points', 'n', 'Number')",
]

// The tests share one `data` and one path. Each leaves the datasource closed at its end, because
// the next one puts another file under that path.
describe.skipIf(!isInstalled)('with other programs', () => {
  const folder = mkdtempSync(join(tmpdir(), 'quorvi-data-'))
  const outside = join(folder, 'Site.gpkg')
  // Any exit code but 0 throws, with what the tool wrote to standard error in the message. The
  // tools work in `folder`, so bare file names mean files in there.
  const run = (tool: string, ...options: string[]) =>
    execFileSync(tool, options, { encoding: 'utf8', cwd: folder, stdio: ['ignore', 'pipe', 'pipe'] })
  let files: Map<string, DataHandle>
  let data: DataFiles

  beforeAll(() => {
    files = new Map()
    data = new DataFiles(memoryStore(files))
  })
  afterAll(() => rmSync(folder, { recursive: true }))

  /** Closes the datasource and lays its file where other programs find it. */
  const handOut = async () => {
    // The handle stays in `files` after closing, so the bytes are taken from there once the
    // datasource has finished with it.
    await data.closeDatasource(path)
    const bytes = new Uint8Array(files.get(path)!.getSize())
    files.get(path)!.read(bytes, { at: 0 })
    writeFileSync(outside, bytes)
    // There is no `expect` here: a file that the validator refuses makes `run` throw, and that
    // fails the test.
    if (hasValidator) run('/usr/bin/python3', ...validator, outside)
  }
  // This replaces the handle under the path, so a datasource that was open there must have been
  // closed before.
  const takeIn = async (name: string) => {
    const file = new MemoryHandle()
    file.write(readFileSync(join(folder, name)), { at: 0 })
    files.set(path, file)
    return data.openDatasource(path)
  }

  // A closed triangle that serves as a line and as the outer ring of a region. It reaches from 0
  // to 9 both ways, which is the extent looked for in the summary.
  const ring = [
    [0, 0],
    [0, 9],
    [9, 9],
    [0, 0],
  ]
  test('they read objects, fields, extents and systems as they were put in', async () => {
    const shapes: Record<string, Geometry> = {
      Points: { type: 'Point', coordinates: [8.5, 50.25, 113] },
      Lines: { type: 'MultiLineString', coordinates: [ring, ring] },
      'Regions "2"': { type: 'MultiPolygon', coordinates: [[ring]] },
      CAD: { type: 'LineString', coordinates: ring },
    }
    // Each value is one that a careless way through would spoil: a letter beyond ASCII and a space
    // at the end, a fraction without an exact binary form, a number beyond 32 bits.
    const values = {
      WORDS: 'Straße ',
      REAL: 0.1,
      WHOLE: 2 ** 40,
      TRUE: true,
      TIME: '2026-03-01T09:05:00.000Z',
    }
    const types = [FieldType.TEXT, FieldType.DOUBLE, FieldType.INT64, FieldType.BOOLEAN, FieldType.DATETIME]
    const fields = Object.keys(values).map((name, index) => plainField(name, types[index]!))
    // Kinds and systems belong to the shapes by place, as types do to `values`, so a new shape
    // needs an entry at the same place in each list.
    const kinds = [DatasetType.POINT, DatasetType.LINE, DatasetType.REGION, DatasetType.CAD]
    const systems = [wgs84, utm, albers, utm]
    await data.createDatasource(path)
    await data.openDatasource(path)
    for (const [index, [name, geometry]] of Object.entries(shapes).entries()) {
      await data.createDataset(path, { name, type: kinds[index]!, crs: systems[index]!, fields })
      await data.append({ path, dataset: name }, [{ geometry, values, text: 'Well 5' }])
    }
    await handOut()
    for (const [name, geometry] of Object.entries(shapes)) {
      // Other programs keep the positions of any system in this format when they are told so.
      const [feature] = JSON.parse(run('ogr2ogr', '-f', 'GeoJSON', '/vsistdout/', outside, name)).features
      expect(feature.geometry).toEqual(geometry)
      // GDAL leaves out the milliseconds when they are zero, so the time is expected in its
      // shorter form. Properties beyond these may come along.
      expect(feature.properties).toMatchObject({ ...values, TIME: '2026-03-01T09:05:00Z' })
    }
    const summary = run('ogrinfo', '-al', '-so', outside)
    // This fails as well when a table that only serves the bookkeeping shows up as a layer.
    expect(summary.match(/Layer name: .*/g)).toHaveLength(4)
    expect(summary).toContain('Extent: (0.000000, 0.000000) - (9.000000, 9.000000)')
    expect(summary).toContain('ID["EPSG",32632]')
    expect(summary).toContain('METHOD["Albers Equal Area"')
  })

  test('their files are read and changed, and their own index still finds everything', async () => {
    const feature = (id: number, x: number) =>
      `{"type":"Feature","properties":{"name":"a${id}","n":${id}},"geometry":{"type":"Point","coordinates":[${x},5]}}`
    // The list of features turns into text within the template, which puts the commas between
    // them.
    writeFileSync(
      join(folder, 'in.json'),
      `{"type":"FeatureCollection","features":[${[feature(1, 1), feature(2, 2), feature(3, 3)]}]}`,
    )
    run('ogr2ogr', 'in.gpkg', 'in.json', '-nln', 'Their points')
    // The order counts: the third statement finds the tables of the first two by their names, and
    // the fourth gives the field `n` its title.
    for (const sql of titles) run('ogrinfo', 'in.gpkg', '-sql', sql)
    const ref = { path, dataset: 'Their points' }
    const { datasets } = await takeIn('in.gpkg')
    expect(datasets).toMatchObject([{ name: ref.dataset, type: DatasetType.POINT, crs: wgs84, count: 3 }])
    const before = (await data.features(ref, [2]))[0]!
    expect(before.values).toEqual({ name: 'a2', n: 2 })
    // The object moves from x = 2 to x = 77, into the window from 70 to 80 that is asked for at
    // the end.
    const after = { ...before, geometry: { type: 'Point' as const, coordinates: [77, 5] } }
    // `before` was read without this field, so `after` says nothing of it. The object must come
    // out with 'new' all the same.
    await data.addField(ref, { ...plainField('state', FieldType.TEXT), defaultValue: 'new' })
    // Both states mean a change, a null `after` a deletion and a null `before` a new object. The
    // new one also lies at 77, 5, while the first object stays at 1, 5, outside the later window.
    await data.apply(path, [
      { dataset: ref.dataset, id: 2, before, after },
      { dataset: ref.dataset, id: 3, before, after: null },
      { dataset: ref.dataset, id: 0, before: null, after: { ...after, values: { name: 'ours', n: null } } },
    ])
    await data.createDataset(path, { name: 'Ours', type: DatasetType.LINE, crs: utm })
    await data.changeField(ref, 'n', { name: 'number', caption: '', required: false })
    await data.renameDataset(ref, 'Wells "5"')
    await handOut()
    // The row with the title knew its field as `n`. Had it not followed the new name, the title
    // would belong to a field that is no longer there.
    const titled = 'SELECT column_name FROM gpkg_data_columns'
    expect(run('ogrinfo', '-ro', outside, '-sql', titled)).toContain('(String) = number')
    // Left, bottom, right and top. GDAL looks such a window up in the layer's spatial index, so an
    // index that wasn't kept up would miss the moved object and the new one.
    const around = ['-spat', '70', '0', '80', '9']
    const { features } = JSON.parse(
      run('ogr2ogr', '-f', 'GeoJSON', '/vsistdout/', outside, 'Wells "5"', ...around),
    )
    expect(features.map(({ properties }: { properties: unknown }) => properties)).toEqual([
      { name: 'a2', number: 2, state: 'new' },
      { name: 'ours', number: null, state: 'new' },
    ])
  })

  // The proof is the validator's run in `handOut`, so without it this test would say next to
  // nothing.
  test.skipIf(!hasValidator)(
    'their lines, curves and measures, copied and added to, are as the format wants them',
    async () => {
      writeFileSync(
        join(folder, 'line.json'),
        '{"type":"Feature","properties":{},"geometry":{"type":"LineString","coordinates":[[0,0],[1,1]]}}',
      )
      run('ogr2ogr', 'lines.gpkg', 'line.json', '-nln', 'Lines', '-nlt', 'LINESTRING')
      // The same line goes into three layers that declare different kinds of geometry, so what is
      // written must follow the layer's declaration and not only the shape.
      run('ogr2ogr', '-update', 'lines.gpkg', 'line.json', '-nln', 'Curves', '-nlt', 'COMPOUNDCURVE')
      run('ogr2ogr', '-update', 'lines.gpkg', 'line.json', '-nln', 'Measured', '-dim', 'XYZM')
      await takeIn('lines.gpkg')
      // The copies go into the file they come from, where the names of the originals are taken.
      expect(await data.copyDatasets(path, ['Lines', 'Curves', 'Measured'], path)).toHaveLength(3)
      const geometry: Geometry = { type: 'LineString', coordinates: ring }
      // `ring` has neither heights nor measures, though this layer was made with both.
      await data.append({ path, dataset: 'Measured' }, [{ geometry, values: {} }])
      await handOut()
    },
  )

  test.skipIf(!hasValidator)('objects of several points come in as the format wants them', async () => {
    // Gives a pair of ending and file, as the map of a shapefile's parts wants it.
    const part = (ending: string) => {
      const handle = new MemoryHandle()
      handle.write(readFileSync(`${home}/journeys/fixtures/data/trees.${ending}`), { at: 0 })
      return [ending, new CachedFile(deviceBytes(handle))] as const
    }
    const parts = new Map([part('shp'), part('dbf')])
    const made = new MemoryHandle()
    // The shapefile is read into `made` without the help of `data`. Only when it lies in `files`
    // can `data` open it, and `handOut` close it and pass it on.
    await withDatasource(made, (file) => readShapefile(parts, file, 'trees', wgs84, () => {}), true)
    files.set(path, made)
    await data.openDatasource(path)
    await handOut()
  })

  // 7500 by 5000 metres: with 300 by 200 cells each one is 25 metres wide and high, as the
  // transform further down says.
  const area = { left: 500_000, right: 507_500, bottom: 5_500_000, top: 5_505_000 }
  test('they read the values of a grid and the colours of a picture', async () => {
    files.clear()
    await data.createDatasource(path)
    await data.openDatasource(path)
    const spec = { crs: utm, bounds: area, width: 300, height: 200 }
    // The 25 cells in the top left corner have no value. The others are multiples of an eighth,
    // which Float32 holds exactly: column 270, row 190 gives 95 + 270 + 0.125 = 365.125.
    const value = (column: number, row: number) =>
      column < 5 && row < 5 ? Number.NaN : row * 0.5 + column + 0.125
    const cells = Float32Array.from({ length: 60_000 }, (_, i) => value(i % 300, Math.floor(i / 300)))
    const window = { column: 0, row: 0, width: 300, height: 200 }
    await data.createRaster(path, { ...spec, name: 'Dem', type: DatasetType.GRID, bands: 1 })
    await data.writeRaster({ path, dataset: 'Dem' }, window, [cells])
    await data.createRaster(path, { ...spec, name: 'Long', type: DatasetType.GRID, bands: 1 })
    // Float32 can't hold this addition: near 365 its steps are about 0.00003. It only comes back
    // if the doubles themselves are kept.
    await data.writeRaster({ path, dataset: 'Long' }, window, [
      Float64Array.from(cells, (cell) => cell + 1e-9),
    ])
    // Nothing is ever written to this one, so a raster of several bands without any cells goes to
    // the other programs too.
    await data.createRaster(path, { ...spec, name: 'Levels', type: DatasetType.MBImage, bands: 2 })
    await data.createRaster(path, { ...spec, name: 'Photo', type: DatasetType.IMAGE, bands: 3 })
    // The colours repeat every 200 cells and stay below 230, so they fit into a byte. Column 270
    // of the first row has 70 added to each start: 80, 90, 100.
    const colours = [10, 20, 30].map((start) => cells.map((_, i) => start + (i % 200)))
    await data.writeRaster({ path, dataset: 'Photo' }, window, colours)

    // 250 metres over 10 pixels is 25 metres each, so every pixel shows just one cell of the top
    // left corner.
    const block = await data.raster(
      { path, dataset: 'Dem' },
      { bounds: { ...area, right: 500_250, bottom: 5_504_750 }, crs: utm, width: 10, height: 10 },
    )
    // The range is that of the whole grid, not of the window. Its lowest value is 2.625 at column
    // 0, row 5, just below the empty corner.
    expect(block.ranges).toEqual([[value(0, 5), value(299, 199)]])
    expect([...block.bands[0]!]).toEqual(
      Array.from({ length: 100 }, (_, i) => value(i % 10, Math.floor(i / 10))),
    )
    await handOut()

    const about = JSON.parse(run('gdalinfo', '-json', `GPKG:${outside}:Dem`))
    expect([about.size, about.geoTransform]).toEqual([
      [300, 200],
      [500_000, 25, 0, 5_505_000, 0, -25],
    ])
    expect(about.coordinateSystem.wkt).toContain('ID["EPSG",32632]')
    const at = (name: string, column: number, row: number) =>
      run('gdallocationinfo', '-valonly', `GPKG:${outside}:${name}`, `${column}`, `${row}`).trim().split('\n')
    expect(at('Dem', 270, 190)).toEqual([String(value(270, 190))])
    // GDAL sees this grid without the tiny addition, which only `data` gives back, as the end of
    // this test shows.
    expect(at('Long', 270, 190)).toEqual([String(value(270, 190))])
    // An empty cell comes out as the number that the file itself declares for "no value", so GDAL
    // is asked for that number too.
    expect(at('Dem', 1, 1)).toEqual([String(about.bands[0].noDataValue)])
    // A further band, which says how much is seen, may follow the three colours.
    expect(at('Photo', 270, 0).slice(0, 3)).toEqual(['80', '90', '100'])

    // Where they write into a grid of doubles, theirs counts; the rest keeps its digits.
    const ring = [
      [500_000, 5_505_000],
      [500_250, 5_505_000],
      [500_250, 5_504_750],
      [500_000, 5_505_000],
    ]
    // GeoJSON without this is taken to be in degrees, and the triangle would miss the grid.
    const crs = { type: 'name', properties: { name: 'EPSG:32632' } }
    writeFileSync(join(folder, 'pit.json'), JSON.stringify({ type: 'Polygon', coordinates: [ring], crs }))
    run('gdal_rasterize', '-burn', '7.5', 'pit.json', `GPKG:${outside}:Long`)
    await takeIn('Site.gpkg')
    const { bands } = await data.raster(
      { path, dataset: 'Long' },
      { bounds: area, crs: utm, width: 300, height: 200 },
    )
    // Column 8 of row 0 lies in the burnt triangle and had 8.125 before. Row 20 lies below the
    // triangle, so its 18.125 must still have the addition.
    expect([bands[0]![8], bands[0]![300 * 20 + 8]]).toEqual([7.5, value(8, 20) + 1e-9])
    // This test ends without `handOut`, so it closes the datasource itself before the next one
    // replaces the file.
    await data.closeDatasource(path)
  })

  test.each([
    ['Float32', 'real values, packed', 'TIFF'],
    ['Float32', 'real values, spread over whole numbers in each tile', 'PNG'],
    ['Int16', 'whole values, shifted', 'PNG'],
  ])('their grids of %s (%s) are read and copied', async (type, _, packing) => {
    // Large enough to need smaller copies.
    const rows = Array.from({ length: 600 }, (_, row) =>
      Array.from({ length: 800 }, (_, column) => column - row),
    )
    // The values run from 0 − 599 at the bottom left to 799 − 0 at the top right. 800 and 600
    // cells of 25 metres end at 520000 and 5515000, the `bounds` read below.
    writeFileSync(
      join(folder, 'dem.asc'),
      `ncols 800\nnrows 600\nxllcorner 500000\nyllcorner 5500000\ncellsize 25\nNODATA_value -9999\n${rows
        .map((row) => row.join(' '))
        .join('\n')}`,
    )
    // All cases use this name, so the file of the case before has to go first.
    rmSync(join(folder, 'dem.gpkg'), { force: true })
    const options = ['-ot', type, '-of', 'GPKG', '-co', `TILE_FORMAT=${packing}`]
    run('gdal_translate', '-q', '-a_srs', 'EPSG:32632', ...options, 'dem.asc', 'dem.gpkg')
    // `takeIn` would replace only the file at the path; this also removes whatever else lies in
    // the store.
    files.clear()
    const { datasets } = await takeIn('dem.gpkg')
    expect(datasets).toMatchObject([
      { type: DatasetType.GRID, raster: { width: 800, height: 600, bands: 1 } },
    ])
    const [copy] = await data.copyDatasets(path, ['dem'], path)
    const bounds = { left: 500_000, right: 520_000, bottom: 5_500_000, top: 5_515_000 }
    const read = (dataset: string, width: number, height: number) =>
      data.raster({ path, dataset }, { bounds, crs: utm, width, height })
    for (const dataset of ['dem', copy!]) {
      const { bands, ranges } = await read(dataset, 800, 600)
      // Packing may cost a value some of its digits, so the values are compared as rounded
      // numbers.
      expect(ranges[0]!.map(Math.round)).toEqual([-599, 799])
      expect([...bands[0]!.subarray(120 * 800, 121 * 800)].map(Math.round)).toEqual(rows[120])
      // Each pixel now covers 10 by 10 cells. The middle of column 40, row 30 lies at column 405,
      // row 305, hence about 100; a smaller copy may be off by a little.
      const far = await read(dataset, 80, 60)
      expect(Math.abs(far.bands[0]![30 * 80 + 40]! - (405 - 305))).toBeLessThan(10)
    }
    await handOut()
  })
})
