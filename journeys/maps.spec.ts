/*
 * Drives the map program in a real browser page and judges it by the colours that come out. Each
 * test starts a page for a user, lays red docks on the map through the page's global object, saves
 * the map, and then reloads, exports or publishes it. The steps run inside the page, so values go
 * in as arguments and come back as plain data. What a page saves stays with its browser context: a
 * later page of the same context finds the map again, and another device is played by a new
 * context.
 */
import { type BrowserContext, expect, type Page, test } from '@playwright/test'
import { openScript } from './fixtures/openScript'
import type { Maps } from './pages/maps'

declare const maps: Maps

/** A page with the map on it, as `userName` would have it after a start. */
async function start(context: BrowserContext, userName: string): Promise<Page> {
  const page = await openScript(context, 'maps.ts')
  // The callback runs in the page and can't see the variables of the test, so the name goes in as
  // an argument.
  await page.evaluate(async (name) => {
    await maps.ConfigUtils.recordUsers([{ userName: name, userType: 'online' }])
    await maps.showView()
  }, userName)
  return page
}

/** The colour in the middle of the map, where the fixture has its region. */
async function middle(page: Page): Promise<string> {
  const size = await page.evaluate(async () => {
    const { view } = await maps.engine()
    // Without this wait the screenshot could still show the colours from before the last change.
    await view!.drawn()
    return view!.size()
  })
  // A single pixel is enough: a view of 390 by 844 is clipped at 195, 422.
  const shot = await page.screenshot({ clip: { x: size.width / 2, y: size.height / 2, width: 1, height: 1 } })
  // The browser decodes the PNG itself; the alpha byte is dropped, which leaves text such as 255 0
  // 0.
  return page.evaluate(async (data) => {
    const picture = await createImageBitmap(await (await fetch(`data:image/png;base64,${data}`)).blob())
    const context = new OffscreenCanvas(1, 1).getContext('2d')!
    context.drawImage(picture, 0, 0)
    return [...context.getImageData(0, 0, 1, 1).data.slice(0, 3)].join(' ')
  }, shot.toString('base64'))
}

/** One dock, or a small one at each of these places. */
async function makeHarbour(page: Page, places = [[8.5, 53.5]], half = 0.5): Promise<void> {
  // A ring ends on its first corner, hence five points for four corners. The default place spans 8
  // to 9 degrees east and 53 to 54 north.
  const rings = places.map(([x, y]) => [
    [x - half, y - half],
    [x - half, y + half],
    [x + half, y + half],
    [x + half, y - half],
    [x - half, y - half],
  ])
  await page.evaluate(async (rings) => {
    const session = await maps.engine()
    const server = `${session.account}/Data/Datasource/Field.pqb`
    // The order matters: the file is created before it is opened, and the dataset before regions
    // are appended and shown as a layer.
    await session.data.createDatasource(server)
    await session.openDatasource('Field', server)
    const crs = { name: 'WGS 84', code: 4326, definition: '+proj=longlat +datum=WGS84 +no_defs' }
    await session.data.createDataset(server, { name: 'Docks', type: maps.DatasetType.REGION, crs })
    await session.data.append(
      { path: server, dataset: 'Docks' },
      rings.map((ring) => ({ geometry: { type: 'Polygon', coordinates: [ring] }, values: {} })),
    )
    await maps.OMap.addLayers(['Docks'], 'Field')
    // The lowest byte of the colour is red and the third one blue: 0xff0000ff shows as 255 0 0,
    // and 0xffff0000 as 0 0 255.
    await maps.OMap.setLayerStyle(
      'Docks@Field',
      JSON.stringify({ FillForeColor: 0xff0000ff, FillOpaqueRate: 100 }),
    )
  }, rings)
}

/** The picture of the harbour for others, and its colours at these places, as a browser lays it over Mercator. */
const published = (page: Page, places: number[][]) =>
  page.evaluate(async (places) => {
    await maps.OMap.pictureMaps(['Harbour'], '/Quorvi/published')
    const [map] = JSON.parse(await maps.files.readText('/Quorvi/published/maps.json'))
    const picture = await createImageBitmap(new Blob([await maps.files.read('/Quorvi/published/1.png')]))
    const { width, height } = picture
    const context = new OffscreenCanvas(width, height).getContext('2d')!
    context.drawImage(picture, 0, 0)
    const [left, bottom, right, top] = map.bounds
    // The height of a latitude on a Mercator map, which grows faster towards the poles.
    const up = (latitude: number) => Math.asinh(Math.tan((latitude * Math.PI) / 180))
    const colors = places.map(([longitude, latitude]) => {
      const x = (width * (longitude - left)) / (right - left)
      // Rows count from the top. With bounds from 9.7 to 65.3 degrees, latitude 45 lies at about
      // 0.47 of the height; spaced evenly by degrees it would be at 0.37 and miss a small dock.
      const y = (height * (up(top) - up(latitude))) / (up(top) - up(bottom))
      // A point outside the picture would read as 0 0 0, so an expected white also shows that the
      // picture reaches that far.
      return [...context.getImageData(Math.floor(x), Math.floor(y), 1, 1).data.slice(0, 3)].join(' ')
    })
    return { ...map, colors }
  }, places)

test('a map looks the same after a cancelled tool, a save and a reload', async ({ context }) => {
  const page = await start(context, 'anna')
  await makeHarbour(page)
  expect(await middle(page)).toBe('255 0 0')
  expect(await page.evaluate(() => maps.OMap.saveMapName('Harbour'))).toBe('Harbour')

  // The text is taken after the save and before the new colour, so putting it back must leave the
  // map unmodified.
  const before = await page.evaluate(async () => {
    const text = await maps.OMap.mapToXml()
    await maps.OMap.setLayerStyle('Docks@Field', JSON.stringify({ FillForeColor: 0xffff0000 }))
    return text
  })
  expect(await middle(page)).toBe('0 0 255')
  await page.evaluate((text) => maps.OMap.mapFromXml(text), before)
  expect(await middle(page)).toBe('255 0 0')
  expect(await page.evaluate(() => maps.OMap.mapIsModified())).toBe(false)
  await page.close()

  const later = await start(context, 'anna')
  // The calls run from left to right, so the map information is asked for once the map is open.
  const opened = await later.evaluate(async () => [
    await maps.OMap.openMapName('Harbour'),
    await maps.OMap.openMap('Harbour'),
    await maps.OMap.getMapInfo(),
  ])
  expect(opened).toEqual([true, true, { name: 'Harbour', missing: [] }])
  expect(await middle(later)).toBe('255 0 0')
})

test('an exported map looks the same on another device', async ({ context, browser }) => {
  const page = await start(context, 'anna')
  await makeHarbour(page)
  const archive = await page.evaluate(async () => {
    await maps.OMap.saveMapName('Harbour')
    const folder = '/Quorvi/User/anna/Data/Temp/Harbour'
    await maps.OMap.exportWorkspace(['Harbour'], `${folder}/Harbour.ovwu`)
    await maps.files.zip([folder], '/Quorvi/Harbour.zip')
    // Spread into plain numbers for the way out of the page; the other device makes a Uint8Array
    // of them again.
    return [...(await maps.files.read('/Quorvi/Harbour.zip'))]
  })
  // The map is still on the screen, and its data are still open.
  expect(await middle(page)).toBe('255 0 0')

  const other = await browser.newContext({ viewport: page.viewportSize() })
  const device = await start(other, 'ben')
  const names = await device.evaluate(async (bytes) => {
    await maps.files.write('/Quorvi/Harbour.zip', new Uint8Array(bytes))
    await maps.files.unzip('/Quorvi/Harbour.zip', '/Quorvi/Import')
    // The archive holds the folder itself, so its name appears once more below the place it is
    // unpacked to.
    const server = '/Quorvi/Import/Harbour/Harbour.ovwu'
    const first = await maps.OMap.importWorkspaceInfo({ server, type: 9 })
    await maps.OMap.openMap('Harbour')
    // Once more, while the first one is open.
    return [first, await maps.OMap.importWorkspaceInfo({ server, type: 9 })]
  }, archive)
  expect(names).toEqual([['Harbour'], ['Harbour_1']])
  expect(await middle(device)).toBe('255 0 0')
  await device.evaluate(() => maps.OMap.openMap('Harbour_1'))
  expect(await middle(device)).toBe('255 0 0')

  // Whoever has only a browser sees a picture of it, also while another map is open.
  const seen = await published(device, [
    [8.5, 53.5],
    [7.98, 53.5],
  ])
  expect(seen).toMatchObject({
    name: 'Harbour',
    image: 'published/1.png',
    colors: ['255 0 0', '255 255 255'],
  })
  // The white point at 7.98 lies west of the dock, so the picture keeps a small margin that
  // vanishes when the bounds are rounded to one decimal.
  expect(seen.bounds.map((degrees: number) => Number(degrees.toFixed(1)))).toEqual([8, 53, 9, 54])
  await other.close()
})

test('others see each place of a large map in degrees where it lies', async ({ context }) => {
  const page = await start(context, 'anna')
  const places = [10, 45, 65].map((latitude) => [latitude, latitude])
  await makeHarbour(page, places, 0.3)
  await page.evaluate(() => maps.OMap.saveMapName('Harbour'))
  // Each dock reaches 0.3 degrees from its middle, so the points 0.6 degrees below and above are
  // clear of it: red at 45, white at 44.4 and 45.6.
  const around = places.flatMap(([x, y]) => [
    [x, y],
    [x, y - 0.6],
    [x, y + 0.6],
  ])
  const { colors } = await published(page, around)
  expect(colors).toEqual(places.flatMap(() => ['255 0 0', '255 255 255', '255 255 255']))
})
