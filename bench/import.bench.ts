/*
 * Races our import and export against the GDAL tools on the same files. For each rival the test
 * makes the files, puts them both on disk and into the page's own storage, and then times both
 * sides of each step. The steps build on each other: the import leaves Field0 in the page and
 * taken.gpkg on disk, and all later exports and conversions read these two.
 */
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { gzipSync } from 'node:zlib'
import type { Page } from '@playwright/test'
import { openOnDisk } from '../journeys/fixtures/openOnDisk'
import { openScript } from '../journeys/fixtures/openScript'
import type { Exchange } from '../journeys/pages/exchange'
import { test } from './measure'
import { photoTiff, photoTiles } from './photoTiff'
import { regionGeoJson, regionShapefile } from './shapefile'
import { runTool, sideBySide } from './sideBySide'

declare const exchange: Exchange

const takePhotoIn = (packing: string) => (file: string, target: string) => {
  runTool('gdal_translate', '-of', 'GPKG', '-co', `TILE_FORMAT=${packing}`, file, target)
  // Adds the coarser levels to the file in place, which gdal_translate alone does not do.
  runTool('gdaladdo', target)
}

const givePhotoOut = (file: string, target: string) =>
  runTool('gdal_translate', '-co', 'COMPRESS=DEFLATE', '-co', 'TILED=YES', file, target)

/** As cameras in aeroplanes leave them. */
const jpegTiles = async (page: Page) =>
  Promise.all(
    photoTiles().map(async (cells) => {
      // The pixels travel as base64 text, because the function runs in the browser and sees
      // nothing of this process but its argument. Promise.all keeps the order of the tiles, which
      // photoTiff needs to match tiles with places.
      const packed = await page.evaluate(async (cells) => {
        const pixels = new ImageData(256, 256)
        // From three bytes a pixel to four. Byte 4 is the green of pixel 1, so it goes to 1 * 4 +
        // 1 = 5.
        for (const [i, value] of [...atob(cells)].entries())
          pixels.data[Math.floor(i / 3) * 4 + (i % 3)] = value.charCodeAt(0)
        // New image data is wholly transparent, and JPEG has no transparency: without this the
        // colours would be lost.
        for (let at = 3; at < pixels.data.length; at += 4) pixels.data[at] = 255
        const canvas = new OffscreenCanvas(256, 256)
        canvas.getContext('2d')!.putImageData(pixels, 0, 0)
        const bytes = await (await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.85 })).arrayBuffer()
        return Array.from(new Uint8Array(bytes))
      }, cells.toString('base64'))
      return Buffer.from(packed)
    }),
  )

const rivals = [
  {
    name: '100k regions',
    turns: 3,
    kind: 'shp',
    files: async () => regionShapefile(100_000),
    // Makes single polygons into multipolygons, so that a table has one type of geometry even
    // where some regions have several parts.
    takeIn: (file: string, target: string) => runTool('ogr2ogr', target, file, '-nlt', 'PROMOTE_TO_MULTI'),
    giveOut: {
      shp: (file: string, target: string) => runTool('ogr2ogr', target, file),
      mif: (file: string, target: string) =>
        runTool('ogr2ogr', '-f', 'MapInfo File', '-dsco', 'FORMAT=MIF', target, file),
    },
  },
  {
    name: '100k regions of GeoJSON',
    turns: 3,
    kind: 'geojson',
    files: () => regionGeoJson(100_000),
    takeIn: (file: string, target: string) => runTool('ogr2ogr', target, file, '-nlt', 'PROMOTE_TO_MULTI'),
    giveOut: { geojson: (file: string, target: string) => runTool('ogr2ogr', target, file) },
  },
  {
    name: 'photo of 100 megapixels',
    // The native tool takes long to pack a picture without loss.
    turns: 1,
    kind: 'tif',
    // 40 tiles of 256 pixels make 10,240 to a side, about 105 million in all.
    files: async () => ({ tif: photoTiff(40) }),
    // As ours, every cell stays as it is.
    takeIn: takePhotoIn('PNG'),
    giveOut: { tif: givePhotoOut },
  },
  {
    name: 'aerial photo of 100 megapixels',
    turns: 3,
    kind: 'tif',
    // The browser packs these tiles, which is why files is handed the page.
    files: async (page: Page) => ({ tif: photoTiff(40, 'jpeg', await jpegTiles(page)) }),
    takeIn: takePhotoIn('JPEG'),
    giveOut: { tif: givePhotoOut },
  },
]

for (const { name, turns, kind, files, takeIn, giveOut } of rivals)
  test(`${name} come in and go out`, async ({ launchOptions }, testInfo) => {
    mkdirSync(testInfo.outputDir, { recursive: true })
    const context = await openOnDisk(launchOptions, testInfo)
    const page = await openScript(context, 'exchange.ts')
    const contents: Record<string, Buffer> = await files(page)
    for (const [ending, content] of Object.entries(contents))
      writeFileSync(testInfo.outputPath(`given.${ending}`), content)
    // The ending in the address picks the content: /given.shp gets contents.shp. The answer has no
    // header that tells of the packing, so the browser passes the gzip bytes on as they are.
    await page.route('**/given.*', (route) =>
      // The way to the browser takes 100 MB at the most.
      route.fulfill({
        body: gzipSync(contents[new URL(route.request().url()).pathname.split('.')[1]!]!, { level: 1 }),
      }),
    )
    await page.evaluate(async (endings) => {
      for (const ending of endings) {
        const { body } = await fetch(`/given.${ending}`)
        // Unpacks as a stream, then gathers the whole in a blob for the page's storage.
        const content = new Response(body!.pipeThrough(new DecompressionStream('gzip')))
        await exchange.files.write(`/in/given.${ending}`, await content.blob())
      }
    }, Object.keys(contents))

    const [given, taken] = [`given.${kind}`, 'taken.gpkg'].map((file) => testInfo.outputPath(file)) as [
      string,
      string,
    ]
    // Ours ends when a map can draw the data.
    await sideBySide(`${name} in`, {
      turns,
      // Each turn fills a datasource of its own, so no turn meets the data of another. Field0 is
      // the one read further down.
      ours: (turn) =>
        page.evaluate(
          async ([kind, alias]) => {
            await exchange.createDatasource({ alias })
            await exchange.importDataset(kind, `/in/given.${kind}`, { alias })
          },
          [kind, `Field${turn}`] as const,
        ),
      native: () => {
        // ogr2ogr does not write into a file that is already there. With force, a missing file is
        // no error in the first turn. What the last turn writes stays for the exports.
        rmSync(taken, { force: true })
        takeIn(given, taken)
      },
      most: 2,
    })
    // Both steps write or need what the shapefile rival brings: regions in metres of UTM zone 32.
    if (kind === 'shp') {
      await project(page, name, taken, testInfo.outputPath('projected.gpkg'))
      await handOver(page, name, taken, (turn) => testInfo.outputPath(`packed${turn}.shz`))
    }
    // The kind that came in needs no mention: regions give "100k regions out" for shp and "100k
    // regions out to mif" for the other.
    for (const [ending, write] of Object.entries(giveOut))
      await sideBySide(`${name} out${ending === kind ? '' : ` to ${ending}`}`, {
        // The turn is part of the path, so each export writes to a fresh place.
        ours: (turn) =>
          page.evaluate(
            ([ending, turn]) =>
              exchange.exportDataset(ending, `/out/${turn}/made.${ending}`, {
                alias: 'Field0',
                datasetName: 'given',
              }),
            [ending, turn] as const,
          ),
        native: (turn) => write(taken, testInfo.outputPath(`made${turn}.${ending}`)),
        most: 2,
      })
    await context.close()
  })

/** Until the user has one file. */
const handOver = (page: Page, name: string, taken: string, made: (turn: number) => string) =>
  sideBySide(`${name} handed over in one file`, {
    // Ours exports first and then makes the one file from the result, and both parts count towards
    // the time.
    ours: (turn) =>
      page.evaluate(async (turn) => {
        const file = `/packed/${turn}/made.shp`
        await exchange.exportDataset('shp', file, { alias: 'Field0', datasetName: 'given' })
        await (await exchange.fileForDevice(file)).write()
      }, turn),
    // The ending .shz makes ogr2ogr write a zipped shapefile, so this side ends with one file too.
    native: (turn) => runTool('ogr2ogr', made(turn), taken),
    most: 2,
  })

/** Takes the dataset to longitude and latitude. */
const project = (page: Page, name: string, taken: string, made: string) =>
  sideBySide(`${name} into another coordinate system`, {
    // Every turn converts the same dataset and saves under a new name, there0, there1 and so on,
    // so the source stays as it was for the next turn.
    ours: (turn) =>
      page.evaluate(async (turn) => {
        const { session, data, convertDataset } = exchange
        await session.openDatasource('Field0')
        const path = session.path('Field0')!
        const definition = '+proj=utm +zone=32 +ellps=WGS84 +units=m +no_defs'
        // Once is enough, as the later turns convert the same dataset. It has to come before the
        // first conversion, which starts from this system.
        if (turn === 0) await data.setSystem({ path, dataset: 'given' }, { name: 'UTM zone 32N', definition })
        // The spreads merge into one flat object. 4326 is the EPSG code of longitude and latitude
        // on WGS84, and all shifts and rotations are zero.
        await convertDataset({
          ...{ datasourceName: 'Field0', datasetName: 'given', coordSysType: 4326 },
          ...{ saveAs: 1, outputDatasourceName: 'Field0', outputDatasetName: `there${turn}` },
          transMothodId: 9603,
          transMothodParameter: {
            ...{ paraNumber: 3, offsetX: 0, offsetY: 0, offsetZ: 0 },
            ...{ rotationX: 0, rotationY: 0, rotationZ: 0, ratitionDifference: 0 },
          },
        })
      }, turn),
    native: () => {
      rmSync(made, { force: true })
      // EPSG:32632 is the same UTM zone 32 north that ours is given as a definition, so both do
      // the same sum.
      runTool('ogr2ogr', '-s_srs', 'EPSG:32632', '-t_srs', 'EPSG:4326', made, taken)
    },
    most: 2,
  })
