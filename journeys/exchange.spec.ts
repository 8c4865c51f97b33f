/*
 * Takes files of many formats into a datasource and gives them out again, inside a browser page,
 * and compares the geometry, values, colours and coordinate systems on the way. Most tests begin
 * with openField, which puts the sample files into the page's own file system, and then use takeIn
 * and giveOut. Files are compared in three ways: with known content, with themselves after a round
 * trip, and through GDAL's tools. The last test feeds in damaged files and checks that each fault
 * has its name and leaves the data as they were.
 */
import { execFileSync, spawnSync } from 'node:child_process'
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { type BrowserContext, expect, type Page, test } from '@playwright/test'
import { home } from '../host/home.mjs'
import { openScript } from './fixtures/openScript'
import type { Exchange } from './pages/exchange'

/**
 * Exists only in the page; the functions below reach it from inside page.evaluate.
 */
declare const exchange: Exchange

const samples = join(home, 'journeys/fixtures/data')
const field = '/Quorvi/User/Customer/Data/Datasource/Field.pqb'

/** GDAL's own tools stand for other programs. */
const hasTools = ['ogr2ogr', 'gdalinfo'].every((tool) => spawnSync(tool, ['--version']).status === 0)

/** A page with the datasource "Field", and with the files of other programs in the folder "/in". */
async function openField(context: BrowserContext): Promise<Page> {
  const page = await openScript(context, 'exchange.ts')
  // As base64, because arguments to the page must be serialised; the page turns the text back into
  // bytes.
  const files = readdirSync(samples).map((name) => [name, readFileSync(join(samples, name), 'base64')])
  await page.evaluate(
    async ([files, path]) => {
      for (const [name, content] of files)
        await exchange.files.write(
          `/in/${name}`,
          Uint8Array.from(atob(content!), (sign) => sign.charCodeAt(0)),
        )
      await exchange.data.createDatasource(path)
      await exchange.session.openDatasource('Field')
    },
    [files, field] as const,
  )
  return page
}

/** Imports a file and tells what came into the datasource: for each dataset its kind, system and first objects. */
function takeIn(page: Page, kind: string, file: string, options = {}): Promise<Record<string, unknown[]>> {
  return page.evaluate(
    async ([kind, file, options, path]) => {
      const { data } = exchange
      // An import may choose its own names or make several datasets, so the new ones are found by
      // comparing the names before and after.
      const before = new Set((await data.datasource(path)).datasets.map(({ name }) => name))
      await exchange.importDataset(kind, file, { alias: 'Field' }, options)
      const found: Record<string, unknown[]> = {}
      for (const { name, type, crs, raster, bounds } of (await data.datasource(path)).datasets) {
        if (before.has(name)) continue
        const ref = { path, dataset: name }
        // A system without a code is told by its name, which is the empty text for drawings.
        found[name] = [type, crs.code ?? crs.name]
        // A raster is told by its upper left corner, the range of each band and the first three
        // cells of the first band. Other datasets give the objects with the ids 1 to 3, without
        // the ids themselves.
        if (raster) {
          const { ranges, bands } = await data.raster(ref, { bounds: bounds!, crs, ...raster })
          found[name].push([bounds!.left, bounds!.top], ranges, [...bands[0]!.subarray(0, 3)])
        } else
          for (const { id: _, ...feature } of await data.features(ref, [1, 2, 3])) found[name].push(feature)
      }
      return found
    },
    [kind, file, options, field] as const,
  )
}

const giveOut = (page: Page, kind: string, file: string, name: string) =>
  page.evaluate(
    ([kind, file, datasetName]) =>
      exchange.exportDataset(kind, file, { datasetName, datasourceName: 'Field' }),
    [kind, file, name] as const,
  )

/**
 * The first object of the sample wells. Only its name differs from file to file, to try other
 * letters and encodings.
 */
const well = (NAME: string) => ({
  geometry: { type: 'Point', coordinates: [10, 50] },
  values: { NAME, DEPTH: 12.5, COUNT: 7, SINCE: '2026-03-01T00:00:00.000Z' },
})
/**
 * The same well as the KML files tell it: the name is in another field, and the date stays as it
 * was written there.
 */
const mark = {
  geometry: { type: 'Point', coordinates: [10, 50] },
  values: { name: 'Brunnen Süd', DEPTH: 12.5, COUNT: 7, SINCE: '2026/03/01' },
}
/**
 * Matches whatever is neither null nor undefined, so it also demands that something is there.
 */
const any = expect.anything()
/**
 * Five points, the last equal to the first, as a closed ring needs. They run clockwise from the
 * lower left corner; a hole is made by reversing them.
 */
const square = (x: number, y: number, size: number) => [
  [x, y],
  [x, y + size],
  [x + size, y + size],
  [x + size, y],
  [x, y],
]
test('reads what other programs wrote', async ({ context }) => {
  const page = await openField(context)
  // Two parts, the first with a hole and the second without.
  const parcel = {
    geometry: { type: 'MultiPolygon', coordinates: [[any, any], [any]] },
    values: { CODE: '007', AREA: 60 },
  }
  const pair = {
    type: 'MultiPoint',
    coordinates: [
      [10, 50],
      [11, 51],
    ],
  }
  const unplaced = { geometry: null, values: { CODE: '008', AREA: null } }
  // Kind, system, upper left corner, range and first cells. The two empty cells at the start must
  // come in as NaN and not as a number that stands for them.
  const dem = [83, 32632, [500000, 5500500], [[1, 38.5]], [Number.NaN, Number.NaN, 2]]
  // Gives 0 to 48, 50 to 98 and 100 to 148, one range for each band.
  const ranges = [0, 50, 100].map((least) => [least, least + 48])
  const photo = [81, 32632, [500000, 5500500], ranges, [0, 1, 2]]
  // All go into the same datasource in this order, which matters for the names: "wells" and "dem"
  // are taken by then, so the later ones become "wells_1" and "dem_1".
  const cases: [file: string, options: object, found: Record<string, unknown[]>][] = [
    ['wells.shp', {}, { wells: [1, 4326, well('Brunnen Süd'), any] }],
    ['brunnen.shp', {}, { brunnen: [1, 4326, well('Brunnen Süd'), any] }],
    ['shuijing.shp', {}, { shuijing: [1, 4326, well('南边水井'), any] }],
    ['parcels.shp', {}, { parcels: [5, 32632, parcel, unplaced] }],
    ['parcels.mif', { datasetName: 'Mine' }, { Mine: [5, 32632, parcel, { ...unplaced, values: any }] }],
    ['wells.kml', {}, { wells_1: [1, 4326, mark, any] }],
    ['wells.kmz', { datasetName: 'Drawn', importAsCAD: true }, { Drawn: [149, 4326, mark, any] }],
    ['pairs.geojson', {}, { pairs: [1, 4326, { geometry: pair, values: { name: 'Gate' } }] }],
    ['gates.geojson', {}, { gates: [1, 4326, { ...mark, values: { codes: '[12345678901234567890]' } }] }],
    // Its first text only points to the one with the marks.
    ['linked.kmz', {}, { linked: [5, 4326, any, { geometry: null, values: { name: 'bow', a: 2 } }, any] }],
    [
      'walk.gpx',
      {},
      {
        walk_points: [
          ...[1, 4326],
          {
            geometry: { type: 'Point', coordinates: [10, 50, 212.5] },
            values: { name: 'Gate', time: '2026-03-01T09:05:00.000Z' },
          },
        ],
        walk_lines: [3, 4326, { geometry: any, values: { name: 'Round', time: null } }],
      },
    ],
    ['dem.tif', {}, { dem }],
    ['dem.img', {}, { dem_1: dem }],
    ['photo.tif', {}, { photo }],
    // Files beside it say where it lies.
    ['scan.tif', {}, { scan: photo }],
  ]
  // Soft, so that one format that fails doesn't hide the results of the others. The file's ending
  // doubles as its kind.
  for (const [file, options, found] of cases)
    expect.soft(await takeIn(page, file.split('.')[1]!, `/in/${file}`, options), file).toEqual(found)

  const plan = await takeIn(page, 'dxf', '/in/plan.dxf', { importAsCAD: true })
  expect(plan.plan).toMatchObject([
    ...[149, ''],
    { geometry: { type: 'LineString' }, style: { line: { color: '#FF0000' } }, values: { Layer: 'walls' } },
    { text: 'Haus 5', style: { text: { color: '#0000FF', angle: 30 } } },
    { geometry: { type: 'Polygon' }, style: { fill: { color: '#00FF00' } } },
  ])

  const lost = await page.evaluate(async () => {
    const { files } = exchange
    const drawing = await files.readText('/in/parcels.mif')
    // Spoils two things: the first line of two whole numbers gets "nan" as its first number, and
    // the first object without geometry becomes a point among the regions. The import is expected
    // to count one lost object.
    const broken = drawing.replace(/^\d+(?= \d+$)/m, 'nan').replace('NONE', 'Point 500000 5500000')
    await files.write('/in/gaps.mif', broken)
    await files.copy('/in/parcels.mid', '/in/gaps.mid')
    // Of the two waypoints the second has no readable latitude, so again one object is lost.
    await files.write('/in/gaps.gpx', '<gpx><wpt lat="50" lon="10"/><wpt lat="?" lon="10"/></gpx>')
    // Resolves with what the import reports as lost, not with its end, so a missing report would
    // keep the test waiting until it times out.
    const lostBy = (kind: string) =>
      new Promise((onLost) =>
        exchange.importDataset(kind, `/in/gaps.${kind}`, { alias: 'Field' }, { onLost }),
      )
    return [await lostBy('gpx'), await lostBy('mif')]
  })
  expect(lost).toEqual(Array(2).fill({ objects: 1, values: [] }))
})

/**
 * Chosen to be hard to keep: quotes, brackets and an umlaut, a negative number, a field name with
 * spaces and one in Chinese. BIG is 2^53 + 1 = 9,007,199,254,740,993, which a plain number can't
 * hold, hence the bigint.
 */
const values = {
  ...{ NAME: 'Straße "水" <5>', REAL: 0.1, WHOLE: -7, BIG: 2n ** 53n + 1n, FLAG: true },
  ...{ DAY: '2026-03-01T00:00:00.000Z', MOMENT: '2026-03-01T09:05:07.000Z', 'A longer name': 'x', 水位: 3.5 },
}
/**
 * Takes out the two fields whose names or places differ between formats; the rest goes into the
 * expectations as it is.
 */
const { 'A longer name': long, 水位, ...others } = values
/**
 * The first region has a hole, whose ring runs the other way round, and both lines and regions
 * have two parts. The point has a height.
 */
const shapes = {
  Points: { type: 'Point', coordinates: [10.5, 50.25, 113.5] },
  Lines: { type: 'MultiLineString', coordinates: [square(10, 50, 1), square(12, 50, 1)] },
  Regions: {
    type: 'MultiPolygon',
    coordinates: [[square(10, 50, 1), square(10.1, 50.1, 0.1).reverse()], [square(12, 50, 1)]],
  },
}
/**
 * For the format that is expected to drop the height of a point.
 */
const flat = { ...shapes, Points: { type: 'Point', coordinates: [10.5, 50.25] } }
const { NAME, ...unnamed } = others
/**
 * What each format is expected to give back. Shapefiles cut field names to ten letters, so "A
 * longer name" becomes "A longer n", and MOMENT comes back as text. In MIF, BIG becomes text and
 * the spaces in a name become underscores. GPX moves NAME to its own "name". KML, KMZ and GeoJSON
 * keep all the values.
 */
const formats: [kind: string, shapes: object, values: object][] = [
  ['shp', shapes, { ...others, FLAG: 1, MOMENT: '2026/03/01 09:05:07+00', 'A longer n': long, 水位 }],
  ['mif', flat, { ...others, FLAG: 1, BIG: '9007199254740993', A_longer_name: long, 水位 }],
  ['kml', shapes, values],
  ['kmz', shapes, values],
  ['gpx', shapes, { ...unnamed, name: NAME, A_longer_name: long, 水位 }],
  ['geojson', shapes, values],
]
// In two halves, so that neither takes long on a busy machine.
for (const half of [formats.slice(0, 3), formats.slice(3)])
  test(`${half.map(([kind]) => kind)}: what goes out comes back the same, as far as there is a place for it`, async ({
    context,
  }) => {
    const page = await openField(context)
    await page.evaluate(
      async ([shapes, values, path]) => {
        const { data, plainField, wgs84 } = exchange
        // Matched to the values by position: NAME is 10, REAL 7, WHOLE 4, BIG 16, FLAG 1 and so
        // on. A value added or moved above needs its type at the same place here.
        const types = [10, 7, 4, 16, 1, 23, 23, 10, 7]
        const fields = Object.keys(values).map((name, index) => plainField(name, types[index] as 10))
        for (const [index, [name, geometry]] of Object.entries(shapes).entries()) {
          // Points, Lines and Regions get 1, 3 and 5 by their order in shapes.
          await data.createDataset(path, { name, type: ([1, 3, 5] as const)[index]!, crs: wgs84, fields })
          await data.append({ path, dataset: name }, [{ geometry: geometry as never, values }])
        }
      },
      [shapes, values, field] as const,
    )

    for (const [kind, kept, attributes] of half)
      for (const [name, geometry] of Object.entries(kept)) {
        // GPX has no place for regions; the last test checks that such an export is refused.
        if (kind === 'gpx' && name === 'Regions') continue
        const file = `/out/${name}.${kind}`
        await giveOut(page, kind, file, name)
        // A name of its own for each format, so the import can't be mistaken for the dataset that
        // was given out.
        const back = await takeIn(page, kind, file, { datasetName: `${name} ${kind}` })
        // The kind of the dataset may change on the way; system, geometry and values may not.
        expect
          .soft(back[`${name} ${kind}`], file)
          .toEqual([expect.any(Number), 4326, { geometry, values: attributes }])
      }
  })

test('pictures, grids and drawings come back the same', async ({ context }) => {
  const page = await openField(context)
  await takeIn(page, 'shp', '/in/parcels.shp')
  // Starts from parcels with two objects: one of two parts, and one without geometry.
  await giveOut(page, 'dxf', '/out/plan.dxf', 'parcels')
  const { plan } = await takeIn(page, 'dxf', '/out/plan.dxf')
  // An object for each part: drawings know no other. Nor do they say in which system they are.
  const part = { geometry: { type: 'Polygon' }, values: { Layer: '0' } }
  // The two parts of the first parcel come back as two objects, and the one without geometry
  // doesn't come back. The list must match in length too, so a third object would fail.
  expect(plan).toMatchObject([5, '', part, part])

  for (const name of ['dem', 'photo']) {
    // The imported raster is the measure; both formats must give the same corner, ranges and first
    // cells.
    const { [name]: found } = await takeIn(page, 'tif', `/in/${name}.tif`)
    for (const kind of ['tif', 'img']) {
      const file = `/out/${name}.${kind}`
      await giveOut(page, kind, file, name)
      const back = await takeIn(page, kind, file, { datasetName: `${name} ${kind}` })
      expect.soft(back[`${name} ${kind}`], file).toEqual(found)
    }
  }
})

test('a picture of many tiles, in part seen through, comes back to the last cell', async ({ context }) => {
  const page = await openField(context)
  const back = await page.evaluate(async (path) => {
    const { data, wgs84, exportDataset, importDataset } = exchange
    const size = { width: 700, height: 300 }
    const bounds = { left: 10, right: 17, bottom: 50, top: 53 }
    await data.createRaster(path, { name: 'Photo', type: 81, crs: wgs84, bands: 3, bounds, ...size })
    // Columns 201 to 299, from row 100 downwards. Being NaN in all three bands, these cells are
    // holes.
    const isHole = (i: number) => i % size.width > 200 && i % size.width < 300 && i > 100 * size.width
    // Columns 501 to 699, so 199 columns over 300 rows, or 59,700 cells, the number expected at
    // the end.
    const isSheer = (i: number) => i % size.width > 500
    // Outside the holes and the sheer part the values run through 0 to 255, shifted by 50 from
    // band to band, so swapped bands or displaced tiles would show.
    const given = [0, 1, 2].map((band) =>
      Float32Array.from({ length: size.width * size.height }, (_, i) =>
        isHole(i) ? Number.NaN : isSheer(i) ? 255 : (i * 7 + band * 50) % 256,
      ),
    )
    // 102 of 255 is 40 %: seen through in part, which differs from a hole and from a full cell.
    const opacity = given[0]!.map((_, i) => (isSheer(i) ? 102 : 255))
    const window = { column: 0, row: 0, ...size }
    // The opacity goes in as a fourth array after the three bands.
    await data.writeRaster({ path, dataset: 'Photo' }, window, [...given, opacity])
    const changes: Record<string, string[]> = {}
    const sheer: Record<string, number> = {}
    for (const kind of ['tif', 'img']) {
      await exportDataset(kind, `/out/Photo.${kind}`, { alias: 'Field', datasetName: 'Photo' })
      await importDataset(kind, `/out/Photo.${kind}`, { alias: 'Field' }, { datasetName: kind })
      const query = { bounds, crs: wgs84, ...size }
      const { bands, opacity } = await data.raster({ path, dataset: kind }, query)
      // A raster may come back without any opacity, which counts as no sheer cells.
      sheer[kind] = opacity?.filter((part) => part === 102).length ?? 0
      // Object.is takes NaN as equal to NaN, so holes that stay holes are no change, while a hole
      // that became a number is one.
      const changed = bands.flatMap((band, place) =>
        [...band].flatMap((value, i) =>
          Object.is(value, given[place]![i]) ? [] : `${given[place]![i]} is ${value}`,
        ),
      )
      // Each kind of change once: a shift in thousands of cells becomes a few readable texts such
      // as "0 is 1".
      changes[kind] = [...new Set(changed)]
    }
    return { changes, sheer }
  }, field)
  // This one has no place for holes but a value, and the picture has them all. Nor can it be seen through in part.
  expect(back).toEqual({ changes: { tif: [], img: ['0 is 1'] }, sheer: { tif: 199 * 300, img: 0 } })
})

test('a photo that comes in tiles keeps its colours, its holes and its edges', async ({ context }) => {
  const page = await openField(context)
  const read = (kind: string, file: string, datasetName: string) =>
    page.evaluate(
      async ([kind, file, datasetName, path]) => {
        await exchange.importDataset(kind, file, { alias: 'Field' }, { datasetName })
        const { bounds, crs, raster } = await exchange.data.dataset({ path, dataset: datasetName })
        // Asks for the raster at its own size and extent, so that cells are read as they are and
        // not resampled.
        const query = { bounds: bounds!, crs, ...raster! }
        const { bands, ranges } = await exchange.data.raster({ path, dataset: datasetName }, query)
        // Photos change colours a little.
        const rounded = (value: number) => (Number.isNaN(value) ? 'none' : `${Math.round(value / 20) * 20}`)
        // Counts the cells of each rounded colour: 203, 198 and 205 all round to 200 and give the
        // key "200 200 200".
        const counts: Record<string, number> = {}
        for (let i = 0; i < bands[0]!.length; i++) {
          const colour = bands.map((band) => rounded(band[i]!)).join(' ')
          counts[colour] = (counts[colour] ?? 0) + 1
        }
        return {
          size: [raster!.width, raster!.height],
          counts,
          greatest: ranges.map(([, most]) => rounded(most)),
        }
      },
      [kind, file, datasetName, field] as const,
    )
  const photo = await read('tif', '/in/aerial.tif', 'aerial')
  // The three counts add up to 60,000, which is 300 × 200. With edges blurred or tiles displaced,
  // cells would move between the colours or make new ones.
  expect(photo).toEqual({
    size: [300, 200],
    counts: { 'none none none': 19_200, '100 100 100': 19_200, '200 200 200': 21_600 },
    greatest: ['200', '200', '200'],
  })
  // Both formats are given out from the first import and compared with its reading, so errors
  // can't add up from one to the next.
  for (const kind of ['tif', 'img']) {
    await giveOut(page, kind, `/out/aerial.${kind}`, 'aerial')
    expect(await read(kind, `/out/aerial.${kind}`, `again from ${kind}`)).toEqual(photo)
  }
})

test('other programs read what goes out', async ({ context }, testInfo) => {
  // A skip and not a failure, since the other tests don't need these programs.
  test.skip(!hasTools, "GDAL's tools are not on this machine")
  const page = await openField(context)
  // Runs in the output folder, so bare file names are enough, and gives back what the tool prints.
  // A tool that ends with an error throws and fails the test.
  const run = (tool: string, ...options: string[]) =>
    execFileSync(tool, options, {
      encoding: 'utf8',
      cwd: testInfo.outputDir,
      stdio: ['ignore', 'pipe', 'pipe'],
    })
  // Must exist before the first tool runs, as it is the tools' working folder.
  mkdirSync(testInfo.outputDir, { recursive: true })
  for (const file of ['shuijing.shp', 'parcels.shp', 'dem.tif', 'photo.tif'])
    await takeIn(page, file.split('.')[1]!, `/in/${file}`)
  // Exports in the page and brings the files to the real disk, where the tools can read them. A
  // folder for each kind catches the side files too, such as the table and the system of a
  // shapefile.
  const written = async (kind: string, datasetName: string) => {
    const files = await page.evaluate(
      async ([kind, datasetName]) => {
        const folder = `/out/${kind}`
        await exchange.exportDataset(kind, `${folder}/${datasetName}.${kind}`, {
          datasetName,
          datasourceName: 'Field',
        })
        const made = await exchange.files.list(folder)
        return Promise.all(
          made.map(async ({ name, path }) => [name, [...(await exchange.files.read(path))]] as const),
        )
      },
      [kind, datasetName] as const,
    )
    for (const [name, bytes] of files) writeFileSync(testInfo.outputPath(name), Buffer.from(bytes))
    return `${datasetName}.${kind}`
  }
  for (const kind of ['shp', 'mif', 'kml', 'gpx', 'geojson']) {
    const file = await written(kind, 'shuijing')
    // A GPX file offers several layers, so the one with the points has to be named.
    const layer = kind === 'gpx' ? ['waypoints'] : []
    const text = run('ogr2ogr', '-f', 'GeoJSON', '/vsistdout/', file, ...layer)
    const { geometry, properties } = JSON.parse(text).features[0]
    expect.soft(geometry.coordinates, kind).toEqual([10, 50])
    // Looks only for the value, because the name of the field differs between formats.
    expect.soft(Object.values(properties), kind).toContain('南边水井')
  }
  const dxf = run('ogrinfo', '-al', '-so', await written('dxf', 'parcels'))
  // A DXF doesn't tell its system, so the extent has to show that the coordinates are right.
  expect(dxf).toContain('Extent: (500000.000000, 5500000.000000) - (500030.000000, 5500010.000000)')
  expect(run('ogrinfo', '-al', '-so', await written('shp', 'parcels'))).toContain('ID["EPSG",32632]')
  // Least and greatest value of each band, as text, since the tool's numbers are turned into text
  // for the comparison.
  for (const [kind, dataset, bands] of [
    ['tif', 'dem', [['1', '38.5']]],
    ['img', 'dem', [['1', '38.5']]],
    [
      'tif',
      'photo',
      [
        ['0', '48'],
        ['50', '98'],
        ['100', '148'],
      ],
    ],
  ] as const) {
    // With -mm the tool computes the extremes from the cells themselves instead of trusting what
    // the file says about them.
    const about = JSON.parse(run('gdalinfo', '-json', '-mm', await written(kind, dataset)))
    // 30 by 20 cells of 25 metres from the upper left corner 500000, 5500500. The last step is
    // negative because rows run downwards.
    expect.soft([about.size, about.geoTransform], kind).toEqual([
      [30, 20],
      [500000, 25, 0, 5500500, 0, -25],
    ])
    expect.soft(about.coordinateSystem.wkt, kind).toContain('ID["EPSG",32632]')
    expect
      .soft(
        about.bands.map((band: Record<string, number>) => [`${band.computedMin}`, `${band.computedMax}`]),
        kind,
      )
      .toEqual(bands)
  }
})

test('a coordinate system of its own is understood, and goes out as it came', async ({ context }) => {
  const page = await openField(context)
  const text =
    'PROJCS["Our_pole",GEOGCS["GCS_WGS_1984",DATUM["D_WGS_1984",SPHEROID["WGS_1984",6378137.0,298.257223563]],PRIMEM["Greenwich",0.0],UNIT["Degree",0.0174532925199433]],PROJECTION["Stereographic_North_Pole"],PARAMETER["False_Easting",1000.0],PARAMETER["False_Northing",0.0],PARAMETER["Central_Meridian",12.0],PARAMETER["Standard_Parallel_1",71.0],UNIT["Meter",1.0]]'
  const found = await page.evaluate(
    async ([path, text]) => {
      const { files, data, importDataset, exportDataset } = exchange
      // The name has two dots: only the last ending may be taken off, so that the dataset is
      // "pole.v2" and the side files are found.
      for (const ending of ['shp', 'shx', 'dbf'])
        await files.copy(`/in/wells.${ending}`, `/in/pole.v2.${ending}`)
      // Replaces the system of the copied wells by one that has no code and must be understood
      // from its text.
      await files.write('/in/pole.v2.prj', text)
      await importDataset('shp', '/in/pole.v2.shp', { alias: 'Field' })
      const { crs } = await data.dataset({ path, dataset: 'pole.v2' })
      await exportDataset('shp', '/out/pole.v2.shp', { datasetName: 'pole.v2', datasourceName: 'Field' })
      return [crs.definition, await files.readText('/out/pole.v2.prj')]
    },
    [field, text] as const,
  )
  // The definition shows that the parameters were understood; the text must come out sign for sign
  // as it went in.
  expect(found).toEqual([
    expect.stringContaining('+proj=stere +lat_0=90 +lat_ts=71 +lon_0=12 +x_0=1000'),
    text,
  ])
})

test('numbers keep their digits and the kind of their field in GeoJSON', async ({ context }) => {
  const page = await openField(context)
  const kinds = await page.evaluate(async (path) => {
    const { files, data, importDataset, exportDataset } = exchange
    const geometry = '{"type":"Point","coordinates":[10,50]}'
    // Written as text and not with JSON.stringify, which would turn 2.0 into 2 and round the long
    // number.
    const properties = '{"whole":2,"real":2.0,"long":12345678901234567890}'
    await files.write(
      '/in/first.geojson',
      `{"type":"Feature","geometry":${geometry},"properties":${properties}}`,
    )
    await importDataset('geojson', '/in/first.geojson', { alias: 'Field' })
    // Goes out and in again, so the kinds must survive the writing as well as the reading.
    await exportDataset('geojson', '/out/again.geojson', { alias: 'Field', datasetName: 'first' })
    await importDataset('geojson', '/out/again.geojson', { alias: 'Field' })
    const both = ['first', 'again'].map((dataset) => data.fields({ path, dataset }))
    return (await Promise.all(both)).map((fields) => fields.map(({ name, type }) => [name, type]))
  }, field)
  // 2 and 2.0 get different kinds, 4 and 7. The number of twenty digits is too large for 64 bits
  // with a sign and becomes 10, the kind the other tests use for text.
  const kept = [
    ['OvID', 16],
    ['whole', 4],
    ['real', 7],
    ['long', 10],
  ]
  expect(kinds).toEqual([kept, kept])
})

test('what goes wrong is said, and the data are as before', async ({ context }) => {
  const page = await openField(context)
  // These datasets are both material for the exports below and the state that no fault may change.
  await takeIn(page, 'shp', '/in/wells.shp')
  await takeIn(page, 'dxf', '/in/plan.dxf', { importAsCAD: true })
  await takeIn(page, 'shp', '/in/parcels.shp', { datasetName: 'areas' })
  await page.evaluate(async (path) => {
    const { files, data, plainField, wgs84 } = exchange
    const fields = [plainField('NOTE', 10)]
    const geometry = { type: 'Point' as const, coordinates: [10, 50] }
    // 128 letters, but 256 bytes in UTF-8, while a text field of a shapefile's table holds 254 at
    // the most.
    const long = [{ geometry, values: { NOTE: 'ß'.repeat(128) } }]
    await data.createDataset(path, { name: 'notes', type: 1, crs: wgs84, fields }, long)
    // Keeps the given share from the beginning of the file, so it starts well and breaks off.
    const cut = async (name: string, share: number) => {
      const bytes = await files.read(`/in/${name}`)
      await files.write(`/bad/${name}`, bytes.subarray(0, bytes.length * share))
    }
    for (const name of ['parcels.shp', 'dem.tif', 'wells.kml', 'wells.kmz', 'parcels.mif'])
      await cut(name, 0.6)
    // It is whole, but says nonsense of how it is packed.
    const photo = await files.read('/in/tile.tif')
    // Finds the byte pair FF C4 and overwrites sixteen bytes that begin four after it. The length
    // stays the same, so only unpacking can reveal the damage.
    const tables = photo.findIndex((byte, at) => byte === 0xff && photo[at + 1] === 0xc4)
    await files.write('/bad/photo.tif', photo.fill(0x77, tables + 4, tables + 20))
    // It ends between two objects.
    const drawing = await files.readText('/in/parcels.mif')
    // Cuts right before the last object without geometry. What is left reads well, and only the
    // whole table beside it shows that objects are missing.
    await files.write('/bad/half.mif', drawing.slice(0, drawing.lastIndexOf('NONE')))
    await files.copy('/in/parcels.mid', '/bad/half.mid')
    // The side files are whole, so the fault must be found in the shapes and not in a missing
    // table.
    for (const ending of ['dbf', 'shx']) await files.copy(`/in/parcels.${ending}`, `/bad/parcels.${ending}`)
    for (const name of ['text.shp', 'text.tif', 'text.kml', 'text.dwg', 'text.dbf'])
      await files.write(`/bad/${name}`, 'These are words, and nothing but words.')
    // Both go without the table that belongs to them; the answer expected below is the name of the
    // missing file.
    await files.copy('/in/wells.shp', '/bad/lonely.shp')
    await files.copy('/in/parcels.mif', '/bad/alone.mif')
    await files.write('/bad/new.dwg', 'AC1032 and what only newer programs know')
    await files.write('/bad/empty.geojson', '{"type":"FeatureCollection","features":[]}')
    // Files of the user that an export must neither replace nor remove; the second only stands in
    // the way of a part of the shapefile "half".
    await files.write('/out/taken.kml', 'mine')
    await files.write('/out/half.dbf', 'mine')
  }, field)
  // What must not change: names and counts of the datasets, and the paths of whatever lies in the
  // folder for unfinished work.
  const state = () =>
    page.evaluate(async (path) => {
      const { datasets } = await exchange.data.datasource(path)
      const left = await exchange.files.list('/.unfinished')
      return [datasets.map(({ name, count }) => [name, count]), left.map((each) => each.path)]
    }, field)
  const before = await state()
  // Gives the error's code if it has one, or else its name. An import that wrongly succeeds gives
  // some other text and fails the comparison.
  const take = (kind: string, name: string) =>
    page.evaluate(
      ([kind, name]) =>
        exchange
          .importDataset(kind, name, { alias: 'Field' })
          .then(String, (error) => error.code ?? error.name),
      [kind, name] as const,
    )
  const give = (kind: string, path: string, datasetName = 'wells') =>
    page.evaluate(
      ([kind, path, datasetName]) =>
        exchange
          .exportDataset(kind, path, { datasetName, datasourceName: 'Field' })
          .then(String, (error) => error.code ?? error.name),
      [kind, path, datasetName] as const,
    )
  // Stops at the first sign of progress, when the import has surely begun.
  const stopped = () =>
    page.evaluate(async () => {
      const stop = new AbortController()
      const options = { signal: stop.signal, onProgress: () => stop.abort() }
      return exchange
        .importDataset('mif', '/in/parcels.mif', { alias: 'Field' }, options)
        .then(String, (error) => error.name)
    })
  // The second entry is the expected answer: a name such as "Damaged", or a code such as
  // "lonely.dbf" where the error has one.
  const cases: [fault: string, name: string, work: () => Promise<string>][] = [
    ['shapes that end in the middle', 'Damaged', () => take('shp', '/bad/parcels.shp')],
    ['a picture that ends in the middle', 'WrongKind', () => take('tif', '/bad/dem.tif')],
    ['a photo that nobody can unpack', 'Damaged', () => take('tif', '/bad/photo.tif')],
    ['marks that end in the middle', 'Damaged', () => take('kml', '/bad/wells.kml')],
    ['an archive that ends in the middle', 'Damaged', () => take('kmz', '/bad/wells.kmz')],
    ['a drawing that lacks objects', 'Damaged', () => take('mif', '/bad/half.mif')],
    ['words called a shapefile', 'WrongKind', () => take('shp', '/bad/text.shp')],
    ['words called a picture', 'WrongKind', () => take('tif', '/bad/text.tif')],
    ['words called marks', 'WrongKind', () => take('kml', '/bad/text.kml')],
    ['words called a drawing', 'WrongKind', () => take('dwg', '/bad/text.dwg')],
    ['a drawing of a newer version', 'other-drawing', () => take('dwg', '/bad/new.dwg')],
    ['a collection of nothing', 'Empty', () => take('geojson', '/bad/empty.geojson')],
    ['a shapefile without its table', 'lonely.dbf', () => take('shp', '/bad/lonely.shp')],
    ['a drawing without its table', 'alone.mid', () => take('mif', '/bad/alone.mif')],
    ['a file that is there', 'Exists', () => give('kml', '/out/taken.kml')],
    ['a file in the way of a part', 'exists', () => give('shp', '/out/half.shp')],
    ['a format that nobody can write', 'this-kind', () => give('dwg', '/out/new.dwg')],
    ['a text that would be cut off', 'long-text', () => give('shp', '/out/long.shp', 'notes')],
    ['regions among waypoints', 'regions', () => give('gpx', '/out/new.gpx', 'areas')],
    ['a plan that nobody can place', 'Unplaced', () => give('kml', '/out/plan.kml', 'plan')],
    ['stopped in the middle', 'Stopped', stopped],
  ]
  // One after the other on the same datasource, with the state checked after each, so a remnant is
  // charged to the fault that left it.
  for (const [fault, name, work] of cases) {
    expect.soft(await work(), fault).toBe(name)
    // Whoever stops is answered at once; what was begun is cleared away right after.
    await expect.poll(state, fault).toEqual(before)
  }
  const out = () => page.evaluate(async () => (await exchange.files.list('/out')).map(({ name }) => name))
  // Only the two files put there beforehand: refused exports have left nothing, not even the other
  // parts of "half".
  expect(await out()).toEqual(['half.dbf', 'taken.kml'])

  const session = await context.newCDPSession(page)
  const { usage } = await session.send('Storage.getUsageAndQuota', { origin: new URL(page.url()).origin })
  const setQuota = (quotaSize?: number) =>
    session.send('Storage.overrideQuotaForOrigin', { origin: new URL(page.url()).origin, quotaSize })
  // Leaves about 1,000 bytes above what is in use, too few for the parcels.
  await setQuota(usage + 1000)
  expect(await take('shp', '/in/parcels.shp')).toBe('NoRoom')
  // Without a size the limit is lifted again, and the state must then be as before the import that
  // found no room.
  await setQuota()
  await expect.poll(state).toEqual(before)
})
