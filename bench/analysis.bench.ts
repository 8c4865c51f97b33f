/*
 * Times overlay, buffer and interpolation jobs in the page against GDAL command line tools that
 * get the same input, then how fast a running union stops, and in a second test a clip against a
 * shapefile import. The first test is one chain: its first loop puts every generated dataset both
 * into a GeoPackage for the native side and into the page's datasource, and the steps after it
 * read those. Code inside page.evaluate runs in the browser and sees only its arguments and the
 * page's globals, which is why small helpers are repeated there.
 */
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { expect } from '@playwright/test'
import { openOnDisk } from '../journeys/fixtures/openOnDisk'
import { openScript } from '../journeys/fixtures/openScript'
import type { Exchange } from '../journeys/pages/exchange'
import { parcels, pipes, wells } from './analysisData'
import { measure, note, test } from './measure'
import { regionShapefile } from './shapefile'
import { runTool, sideBySide } from './sideBySide'

declare const exchange: Exchange

const path = '/Quorvi/User/Customer/Data/Datasource/Field.pqb'

/**
 * Each key serves as dataset name, file name, layer name and route, so renaming one means changing
 * the jobs below that name it. Zones are the same grid of 100 by 100 as Parcels, shifted by 0.37
 * of a cell, or 37 metres, both ways, so that borders cross instead of coinciding.
 */
const given = {
  Parcels: () => parcels(100),
  Zones: () => parcels(100, 0.37),
  Pipes: () => pipes(10_000),
  Wells: () => wells(5000),
}

/**
 * The method of exchange.analyst, the operation of ogr_layer_algebra.py that answers to it, and
 * the number handed to sideBySide as `most`. Being constant, the first column can index the
 * analyst with its types checked.
 */
const overlays = [
  ['intersect', 'Intersection', 2.5],
  ['identity', 'Identity', 1.5],
  ['union', 'Union', 1.5],
  ['xOR', 'SymDifference', 1.5],
  ['update', 'Update', 1.5],
  ['clip', 'Clip', 1.5],
  ['erase', 'Erase', 1.5],
] as const

test('analyses beside native tools', async ({ launchOptions }, testInfo) => {
  test.setTimeout(1_800_000)
  // writeFileSync does not make folders, so this one has to exist before the loop writes into it.
  mkdirSync(testInfo.outputDir, { recursive: true })
  const context = await openOnDisk(launchOptions, testInfo)
  const page = await openScript(context, 'exchange.ts')
  const made = testInfo.outputPath('made.gpkg')
  const file = (name: string) => testInfo.outputPath(`${name}.gpkg`)
  await page.evaluate(async (path) => {
    await exchange.data.createDatasource(path)
    await exchange.session.openDatasource('Field')
  }, path)
  for (const [name, content] of Object.entries(given)) {
    // Made once and used for both sides, so that the tools and the page work on the very same
    // coordinates.
    const text = content()
    writeFileSync(testInfo.outputPath(`${name}.json`), text)
    runTool('ogr2ogr', file(name), testInfo.outputPath(`${name}.json`), '-nln', name)
    await page.route(`**/${name}.json`, (route) => route.fulfill({ body: text }))
    await page.evaluate(
      async ([path, name]) => {
        const { features } = await (await fetch(`/${name}.json`)).json()
        const { data, plainField } = exchange
        // The field has to be called like the property that the generator writes, because the
        // properties are appended as values just as they come.
        const field = name === 'Wells' ? plainField('depth', 7) : plainField('name', 10)
        // Parcels and Zones are not in the table and fall through to 5. The cast only satisfies
        // the type checker.
        const type = { Wells: 1, Pipes: 3 }[name] ?? 5
        // The same system as EPSG:32632, which the generated GeoJSON declares for the native side.
        const crs = { name: 'UTM 32N', definition: '+proj=utm +zone=32 +datum=WGS84 +units=m +no_defs' }
        await data.createDataset(path, { name, type: type as 5, crs, fields: [field] })
        await data.append(
          { path, dataset: name },
          features.map(({ geometry, properties }: { geometry: never; properties: never }) => ({
            geometry,
            values: properties,
          })),
        )
      },
      [path, name] as const,
    )
  }

  for (const [ours, native, most] of overlays)
    await sideBySide(`${ours} of 10,000 with 10,000 regions`, {
      ours: () =>
        page.evaluate(async (name) => {
          const field = (dataset: string) => ({ datasource: 'Field', dataset })
          await exchange.analyst[name](field('Parcels'), field('Zones'), field('Overlay'))
        }, ours),
      native: () => {
        // All overlays and the buffer write to this one file, so each run first removes what the
        // former left. With `force` a missing file is no error, as on the very first run.
        rmSync(made, { force: true })
        const [a, b] = [file('Parcels'), file('Zones')]
        const out = ['-output_ds', made, '-output_lyr', 'made', '-f', 'GPKG', '-nlt', 'MULTIPOLYGON']
        runTool('ogr_layer_algebra.py', native, '-input_ds', a, '-method_ds', b, ...out)
      },
      ...{ most, turns: 1 },
    })

  await sideBySide('one buffer around 10,000 lines', {
    ours: () =>
      page.evaluate(async () => {
        const field = (dataset: string) => ({ datasource: 'Field', dataset })
        // 60 segments for a semicircle equal the 30 for a quarter circle that ST_Buffer gets
        // below, so both sides make equally fine outlines.
        const parameter = { leftDistance: 10, rightDistance: 10, endType: 1, semicircleSegments: 60 }
        await exchange.analyst.createBuffer(field('Pipes'), field('Buffer'), parameter, true)
      }),
    native: () => {
      rmSync(made, { force: true })
      const sql = 'SELECT ST_Union(ST_Buffer(geom, 10, 30)) FROM Pipes'
      runTool('ogr2ogr', made, file('Pipes'), '-dialect', 'sqlite', '-sql', sql)
    },
    ...{ most: 1, turns: 1 },
  })

  const interpolate = (type: number) =>
    page.evaluate(async (type) => {
      const field = (dataset: string) => ({ datasource: 'Field', dataset })
      // 10,000 metres each way at a resolution of 10 give 1000 by 1000 cells, the same square and
      // size that gdal_grid gets. The wells lie within exactly this square.
      const bounds = { left: 500_000, bottom: 5_500_000, right: 510_000, top: 5_510_000 }
      const params = { type, bounds, resolution: 10, searchMode: 1, expectedCount: 12 }
      await exchange.analyst.interpolate(field('Wells'), field('Depths'), params, 'depth')
    }, type)
  await sideBySide('inverse distance onto a million cells', {
    ours: () => interpolate(1),
    native: () => {
      const reach = ['-txe', '500000', '510000', '-tye', '5510000', '5500000', '-outsize', '1000', '1000']
      // Twelve points as in `expectedCount`. 5000 wells on 100 square kilometres are 50 on each,
      // so a radius of 800 metres, about 2 square kilometres, holds some 100 of them and still
      // about 25 in a corner.
      const way = ['-a', 'invdistnn:power=2:radius=800:max_points=12', '-ot', 'Float32', '-zfield', 'depth']
      runTool('gdal_grid', ...way, ...reach, file('Wells'), testInfo.outputPath('made.tif'))
    },
    most: 1,
  })
  await measure('kriging onto a million cells (ms)', () => interpolate(3), 3)

  const slowest = await page.evaluate(async () => {
    const field = (dataset: string) => ({ datasource: 'Field', dataset })
    const taken: number[] = []
    // Shares of the progress at which the union is aborted, since how soon it reacts may depend on
    // what it is just doing.
    for (const moment of [0.05, 0.15, 0.3, 0.5, 0.7]) {
      const stop = new AbortController()
      let asked = 0
      const onProgress = (share: number) => {
        // `asked` is also the mark that the stop was requested: later reports must not move it, or
        // the wait would look shorter than it was.
        if (share < moment || asked) return
        asked = performance.now()
        stop.abort()
      }
      await exchange.analyst
        .union(field('Parcels'), field('Zones'), field('Stopped'), {}, { onProgress, signal: stop.signal })
        .catch(() => {})
      taken.push(performance.now() - asked)
    }
    return Math.max(...taken)
  })
  note('an analysis is stopped within (ms)', slowest)
  await context.close()
})

test('a map cut of 5,000 regions beside their import', async ({ launchOptions }, testInfo) => {
  const context = await openOnDisk(launchOptions, testInfo)
  const page = await openScript(context, 'exchange.ts')
  const contents = regionShapefile(5000)
  // The ending picks the content: /given.shp splits into "/given" and "shp".
  await page.route('**/given.*', (route) =>
    route.fulfill({ body: contents[new URL(route.request().url()).pathname.split('.')[1] ?? ''] }),
  )
  const [taken, cut] = await page.evaluate(async (endings) => {
    const { data, files, session, sideWork, intoDatasource } = exchange
    for (const ending of endings)
      await files.write(`/in/given.${ending}`, await (await fetch(`/given.${ending}`)).blob())
    await exchange.createDatasource({ alias: 'Field' })
    await session.openDatasource('Field')
    const path = session.path('Field')!
    const crs = { name: '', definition: '' }
    // Its edges cut through a row and a column of regions.
    const ring = [0, 1, 2, 3, 0].map((n) => [n % 3 ? 550_000 : 0, n < 2 ? 0 : 5_550_000])
    // The ring above runs (0, 0), (550000, 0), (550000, 5550000), (0, 5550000) and back to the
    // start, as a polygon has to be closed.
    const cuts = [{ side: 'inside' as const, isExact: true, filter: '' }]
    // The order matters: the cut reads the dataset `given`, which the import brings in. Bringing
    // the result home into the datasource counts as part of the cut.
    const works = [
      () => exchange.importDataset('shp', '/in/given.shp', { alias: 'Field' }),
      () =>
        sideWork({
          ...{ job: 'clip' as const, inputs: [{ path, dataset: 'given' }], order: { ring, crs, cuts } },
          takeHome: (from) => intoDatasource(data, from, path),
        }),
    ]
    const times = works.map((): number[] => [])
    for (let turn = 0; turn < 5; turn++)
      for (const [place, work] of works.entries()) {
        const start = performance.now()
        await work()
        times[place]!.push(performance.now() - start)
      }
    // The middle of five sorted times, so one slow turn does not count. The index 2 belongs to the
    // five turns above.
    return times.map((all) => all.sort((a, b) => a - b)[2]!) as [number, number]
  }, Object.keys(contents))
  note('5,000 regions come in (ms)', taken)
  note('5,000 regions are cut (ms)', cut)
  note('a cut, times an import', cut / taken)
  // A soft failure is recorded without ending the test, so the context is still closed.
  expect.soft(cut / taken).toBeLessThanOrEqual(2)
  await context.close()
})
