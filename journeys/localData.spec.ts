/*
 * Takes data through the whole application: files come in by chooser or drop, are imported into
 * datasources, and go out again as downloads. The tests start at the account's tab, and some first
 * put data straight into the browser's storage through a script page, which they close before the
 * application opens. Results are checked twice where it matters, by what the page says and by
 * app.files, which lists the stored folders. Imports and exports get a longer timeout than other
 * steps.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gunzipSync } from 'node:zlib'
import { home } from '../host/home.mjs'
import { type App, expect, test } from './fixtures/app'
import { agree, back } from './fixtures/home'
import { openScript } from './fixtures/openScript'
import type { Exchange } from './pages/exchange'

declare const exchange: Exchange

const sample = (name: string) => join(home, 'journeys/fixtures/data', name)
const wells = ['shp', 'shx', 'dbf', 'prj', 'cpg'].map((ending) => sample(`wells.${ending}`))
const packedOddly = 'src/engine/data/formats/tiff/samples/lzma.tif'
/** Any data file of ours is a GeoPackage. */
const savedData = 'src/engine/workspace/saved/2027-01.pqb.gz'
/**
 * Folder of the account in storage. Paths handed to the exchange page put a slash before it, those
 * for app.files don't.
 */
const account = 'Quorvi/User/Customer'

/** Opens the tab of the account, where everything here begins. */
async function openMine(app: App): Promise<void> {
  await app.open()
  await agree(app)
  await app.tap('Profile')
}

async function makeDatasource(app: App, name: string): Promise<void> {
  await app.tap('Menu')
  await app.tap('Create Datasource')
  await app.field().fill(name)
  await app.tap('Confirm')
  await expect(app.control(name)).toBeVisible()
}

async function addFiles(app: App, files: Parameters<Awaited<ReturnType<typeof chooser>>['setFiles']>[0]) {
  // Listening has to begin before the tap, otherwise the chooser could open unnoticed and the wait
  // would never end.
  const opened = chooser(app)
  await app.tap('Add files')
  await (await opened).setFiles(files)
}
const chooser = (app: App) => app.page.waitForEvent('filechooser')

async function importInto(app: App, name: string, datasource: string): Promise<void> {
  await app.tap(name)
  await app.tap('Import Data')
  await app.tap(datasource)
}

/** What reads and writes the formats of other programs is large, and has to be started first. */
const patiently = { timeout: 60_000 }

/**
 * Takes the last match, because the same text may stand on the page more than once.
 */
const said = (app: App, text: string) => expect(app.page.getByText(text).last()).toBeVisible(patiently)

/**
 * Only starts the export. Callers wait for the outcome themselves, since some of these exports are
 * meant to be refused.
 */
async function exportAs(app: App, dataset: string, format: string): Promise<void> {
  await app.tap(`Menu: ${dataset}`)
  await app.tap('Share Dataset')
  await app.tap('Local')
  await app.tap(`*.${format}`)
  await app.picture(`export as ${format}`)
  await app.tap('Yes')
}

test('a file of another program comes in, and goes out to the device in other formats @both', async ({
  app,
}) => {
  await openMine(app)
  await app.picture('mine')
  await app.tap('Data')
  await makeDatasource(app, 'Field')
  await back(app)

  await app.tap('Import')
  await addFiles(app, wells)
  await importInto(app, 'wells', 'Field')
  await app.says('Imported Successfully', patiently)
  await app.picture('import')
  await app.restart()

  await app.tap('Profile')
  await app.tap('Data')
  await app.tap('Field')
  await exportAs(app, 'wells', 'geojson')
  await said(app, `/${account}/ExternalData/ExportData/wells.geojson`)
  await app.picture('exported')
  const file = await app.saved(() => app.tap('Save to device'))
  expect(file.name).toBe('wells.geojson')
  expect(JSON.parse(file.content.toString()).features[0].properties).toMatchObject({ NAME: 'Brunnen Süd' })
  await exportAs(app, 'wells', 'shp')
  await said(app, 'wells.shp')
  // A shapefile consists of several files, so the device gets them as one archive, named after the
  // dataset.
  expect((await app.saved(() => app.tap('Save to device'))).name).toBe('wells.zip')
  // Nobody sees the archive, so it is gone at the latest when the application starts again.
  await app.restart()
  await expect.poll(() => app.files.list('.unfinished')).toEqual([])
  expect(await app.files.list(`${account}/Data/Temp`)).toEqual([])
})

test('an import that never ends can be stopped, and keeps nothing else waiting', async ({ app }) => {
  await openMine(app)
  await app.tap('Import')
  await addFiles(app, [sample('endless.gpkg'), sample('wells.kml')])
  await app.tap('endless')
  await app.tap('Import Data')
  // The import must really be running before the page is left, otherwise there would be nothing to
  // stop later.
  await expect(app.control('endless')).toHaveAttribute('aria-busy', 'true')
  await back(app)
  await app.tap('Data')
  await makeDatasource(app, 'Field')
  await back(app)
  await app.tap('Import')
  // The running import outlived the visit to the data page and can still be opened from the list.
  await app.tap('endless')
  await app.picture('an import can be stopped')
  await app.tap('Cancel')
  await expect(app.control('endless')).toHaveAttribute('aria-busy', 'false')
  await importInto(app, 'wells', 'Field')
  await app.says('Imported Successfully', patiently)
  // A stopped import leaves no half-made datasource behind.
  expect(await app.files.list(`${account}/Data/Datasource`)).not.toContain('endless.pqb')
})

test('what fails is said, and data that maps use are deleted only after a question', async ({ app }) => {
  await openMine(app)
  await app.tap('Data')
  await makeDatasource(app, 'Field')
  await back(app)
  await app.tap('Import')
  const shape = readFileSync(sample('parcels.shp'))
  // Each of these has its own outcome. broken.shp is cut in half and lacks its dbf, archive.tif is
  // packed in a way that can't be read, plan comes without a prj and so without a known place on
  // the earth, and parcels and Town are complete.
  await addFiles(app, [
    { name: 'broken.shp', mimeType: '', buffer: shape.subarray(0, shape.length / 2) },
    { name: 'parcels.mif', mimeType: '', buffer: readFileSync(sample('parcels.mif')) },
    { name: 'parcels.mid', mimeType: '', buffer: readFileSync(sample('parcels.mid')) },
    { name: 'archive.tif', mimeType: '', buffer: readFileSync(join(home, packedOddly)) },
    ...['shp', 'dbf'].map((ending) => ({
      ...{ name: `plan.${ending}`, mimeType: '' },
      buffer: readFileSync(sample(`chainage.${ending}`)),
    })),
    { name: 'Town.gpkg', mimeType: '', buffer: gunzipSync(readFileSync(join(home, savedData))) },
  ])
  await app.tap('Town')
  // Town is a whole datasource, so no target is asked for; it shows up later beside Field.
  await app.tap('Import Data')
  await app.says('Imported Successfully', patiently)
  await importInto(app, 'broken', 'Field')
  await app.says(/Failed to Import\n.*missing: .broken.dbf/, patiently)
  await app.picture('why an import failed')
  await importInto(app, 'archive', 'Field')
  await expect(app.page.getByText('build image pyramid')).toBeVisible()
  await app.tap('No')
  await app.says("can't read the way in which this picture is packed", patiently)
  await importInto(app, 'plan', 'Field')
  await expect(app.page.getByText('where on the earth')).toBeVisible(patiently)
  await app.says('Imported Successfully')
  await app.tap('Close')
  await importInto(app, 'parcels', 'Field')
  await app.says('Imported Successfully', patiently)
  await back(app)

  await app.tap('Data')
  await app.tap('Town')
  await said(app, 'Parcels "2"')
  await back(app)
  await app.tap('Field')
  await exportAs(app, 'parcels', 'kml')
  await said(app, 'PrjCoordSys of the dataset must be WGS_1984')
  await app.tap('Yes')
  // undefined stands for a folder that doesn't exist: the refused export hasn't even made it.
  expect(await app.files.list(`${account}/ExternalData/ExportData`)).toBeUndefined()
  await exportAs(app, 'plan', 'mif')
  await app.says(/Exported Successfully\n.*doesn't contain them:\nheights\nmeasures/, patiently)
  await app.picture('exported without measures')
  await app.tap('Cancel')

  // The page below has one too.
  await app.tap('Menu')
  await app.tap('Create Dataset')
  await app.tap('line')
  await app.tap('Add Dataset')
  await app.picture('new datasets')
  // By now there are several name fields, and the last belongs to the dataset just added. The
  // other one is left alone and is created as New_Line.
  const name = app.field().last()
  await name.fill('1abc')
  await said(app, 'start with a letter')
  // Differs from the imported parcels only in its capitals, which is still taken as the same name.
  await name.fill('PARCELS')
  await app.tap('Create')
  await app.says('already exists: PARCELS')
  await name.fill('Paths')
  await app.tap('Create')
  await app.says('Created Successfully')
  await back(app)
  await expect(app.control('New_Line')).toBeVisible()
  await expect(app.control('Paths')).toBeVisible()
  await back(app)

  // Puts a map into storage that refers to Field, without drawing one. City.xml may stay empty
  // here; it is the Server entry in City.exp that names the datasource.
  await app.page.evaluate(async (path) => {
    let folder = await navigator.storage.getDirectory()
    for (const part of path.split('/')) folder = await folder.getDirectoryHandle(part, { create: true })
    await folder.getFileHandle('City.xml', { create: true })
    const file = await (await folder.getFileHandle('City.exp', { create: true })).createWritable()
    await file.write(JSON.stringify({ Datasources: [{ Server: 'Customer/Data/Datasource/Field.pqb' }] }))
    // What was written reaches the file only when the stream is closed.
    await file.close()
  }, `${account}/Data/Map`)
  const datasources = () => app.files.list(`${account}/Data/Datasource`)
  const others = ['Town.pqb', 'Town.pqd']
  await app.tap('Menu: Field')
  await app.tap('Delete Data')
  await said(app, 'City')
  await app.picture('used by a map')
  await app.tap('Cancel')
  // Cancel has deleted nothing. A datasource is a pair of files, and both must go once Yes is
  // tapped.
  await expect.poll(datasources).toEqual(['Field.pqb', 'Field.pqd', ...others])
  await app.tap('Menu: Field')
  await app.tap('Delete Data')
  await app.tap('Yes')
  await app.says('Deleted Successfully')
  expect(await datasources()).toEqual(others)
})

test('marks are found by name, and those that were chosen leave together in one datasource', async ({
  app,
  context,
}) => {
  const page = await openScript(context, 'exchange.ts')
  await page.evaluate(async (path) => {
    const { data, wgs84 } = exchange
    await data.createDatasource(path)
    await data.openDatasource(path)
    // Two datasets with one point each, so that a search can tell them apart by name.
    for (const name of ['Monday', 'Tuesday']) {
      await data.createDataset(path, { name, type: 149, crs: wgs84 })
      const geometry = { type: 'Point' as const, coordinates: [10, 50] }
      await data.append({ path, dataset: name }, [{ geometry, values: {} }])
    }
    await data.closeDatasource(path)
  }, `/${account}/Data/Label/Label_Customer#.pqb`)
  await page.close()

  await openMine(app)
  await app.tap('Search')
  const search = app.field()
  await search.fill('Mon')
  await search.press('Enter')
  // Checked first, because Monday was in the list before the search as well and would prove
  // nothing.
  await expect(app.control('Tuesday')).toHaveCount(0)
  await expect(app.control('Monday')).toBeVisible()
  await app.picture('found')
  await app.tap('Monday')
  // Opening a found entry leads to the full list, where Tuesday is back.
  await expect(app.control('Tuesday')).toBeVisible()
  await app.tap('Menu')
  await app.tap('Batch Operation')
  await app.tap('Select All')
  await app.tap('Batch Share')
  await app.tap('Local')
  await app.field().fill('Week')
  await app.tap('Share')
  const { name, content } = await app.saved(() => app.tap('Save to device'))
  expect(name).toBe('Week.zip')
  // A zip keeps the names of its entries uncompressed, so the name can be found in the raw bytes.
  // latin1 turns each byte into one character and loses none.
  expect(content.toString('latin1')).toContain('Week.pqb')
  expect(await app.files.list(`${account}/Data/Temp`)).toEqual([])
  // This one is kept.
  await app.tap('Tuesday')
  // Select All had ticked both, and the tap on Tuesday took it out again. Only Monday is deleted.
  await app.tap('Batch Delete')
  await app.tap('Yes')
  await expect(app.page.getByRole('checkbox', { name: 'Monday' })).toHaveCount(0)
  await expect(app.control('Tuesday')).toBeVisible()
  await back(app)
  // The search page still lies below, and with Monday gone it finds nothing.
  await said(app, 'No search result')
})

test('a plot library that went out comes in again', async ({ app }) => {
  await openMine(app)
  await app.tap('Template')
  await app.tap('Menu: PlotLibData')
  await app.tap('Share Template')
  await app.tap('Local')
  const { content } = await app.saved(() => app.tap('Save to device'))
  await back(app)
  await app.tap('Import')
  await addFiles(app, { name: 'Signs.zip', mimeType: 'application/zip', buffer: content })
  // The entry carries the name of the library inside, not that of the archive Signs.zip.
  await app.tap('PlotLibData')
  await app.tap('Import Data')
  await app.says('Imported Successfully', patiently)
  const libraries = await app.files.list(`${account}/Data/Plotting`)
  // The library that was there isn't overwritten; the one coming in gets a number.
  expect(libraries).toEqual(['PlotLibData/', 'PlotLibData_1/'])
})

test('dropped files wait for their import, also after a restart, and get a datasource on the way', async ({
  app,
}) => {
  await openMine(app)
  await app.tap('Import')
  await expect(app.control('Add files')).toBeVisible()
  await app.settled()
  // File objects can't be handed from the test to the page, so only names and texts cross over and
  // the files are made there. The event bubbles, so a listener further up than body hears it too.
  const drop = (files: { name: string; text: string }[]) =>
    app.page.evaluate((all) => {
      const dataTransfer = new DataTransfer()
      for (const { name, text } of all) dataTransfer.items.add(new File([text], name))
      document.body.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true }))
    }, files)
  await drop([{ name: 'letter.txt', text: 'Dear Sir' }])
  await app.says(/can't import anything.*GeoJSON/s)
  await drop([{ name: 'plan.dwg', text: 'AC1032' }])
  await app.says("This device doesn't take DWG")
  // Neither the letter nor the drawing has been stored, though both were dropped.
  expect(await app.files.list(`${account}/ExternalData`)).toEqual([])
  await drop([{ name: 'wells.kml', text: readFileSync(sample('wells.kml'), 'utf8') }])
  const note = () => app.page.getByText('Not imported yet')
  await expect(note()).toBeVisible()
  await app.restart()
  await app.tap('Profile')
  await app.tap('Import')
  await expect(note()).toBeVisible()
  await app.tap('Import now')
  // There is no datasource yet, so one is asked for, with the name of the file as a proposal.
  await expect(app.field()).toHaveValue('wells')
  await app.picture('the first datasource')
  await app.tap('Confirm')
  await app.says('Imported Successfully', patiently)
  await expect(note()).toHaveCount(0)

  // Now there is a datasource to choose, or to make another one beside.
  await drop(
    ['north.kml', 'south.kml'].map((name) => ({ name, text: readFileSync(sample('wells.kml'), 'utf8') })),
  )
  // What was imported before doesn't wait again.
  await expect(note()).toHaveCount(2)
  await app.tap('Import now')
  await expect(app.control('wells')).toBeVisible()
  await app.tap('Create Datasource')
  await app.field().fill('wells')
  await app.tap('Confirm')
  // wells exists since the first import, so the new datasource becomes wells_1, and both waiting
  // files go there.
  await app.says('That name was taken. The new one is: wells_1')
  await app.says('Imported Successfully', patiently)
  await back(app)
  await app.tap('Data')
  await app.tap('wells_1')
  for (const name of ['north', 'south']) await expect(app.control(name)).toBeVisible()
})

test('a list of hundreds of maps draws what is near, and the keyboard reaches the last one', async ({
  app,
  context,
}) => {
  const page = await openScript(context, 'exchange.ts')
  await page.evaluate(async (folder) => {
    // Makes 400 maps, Map100 to Map499. With three digits throughout, sorting by text and by
    // number gives the same order, so Map499 is the last.
    for (let n = 100; n < 500; n++) await exchange.files.write(`${folder}/Map${n}.xml`, '<map/>')
  }, `/${account}/Data/Map`)
  await page.close()
  await openMine(app)
  await app.tap('Map')
  await expect(app.control('Map100')).toBeVisible()
  // Fewer than 100 of the 400 rows may exist in the page, which shows that the rest aren't drawn.
  expect(await app.page.getByRole('button', { name: /^Menu: Map/ }).count()).toBeLessThan(100)
  await app.control('Map100').focus()
  // End is pressed again until the last map is in view, since a single press may come before the
  // rows near the end are drawn. Each try waits only 200 ms.
  await expect(async () => {
    await app.page.keyboard.press('End')
    await expect(app.control('Map499')).toBeInViewport({ timeout: 200 })
  }).toPass()
})
