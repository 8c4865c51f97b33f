/*
 * Runs several analyses one after another on a single map, then checks what they left in storage.
 * The sections of the test depend on their order: each begins on the map, fills in a form and ends
 * through a shared helper that waits until the map is back. Results pile up in one datasource, so
 * a second buffer or Thiessen run gets a numbered name beside the first. At the end the
 * application's page is closed, and another page in the same browser context reads the datasets
 * back as numbers.
 */
import type { App } from './fixtures/app'
import { pick, row } from './fixtures/form'
import { expect, type MapScreen, test } from './fixtures/mapScreen'
import { openScript } from './fixtures/openScript'
import type { Exchange } from './pages/exchange'

/**
 * Exists in the browser page that openScript brings up. Here it is only a type, so it can be used
 * inside evaluate callbacks and nowhere else.
 */
declare const exchange: Exchange

/** Ends on the map, with the form and what led to it closed. */
async function analyse(app: App, map: MapScreen): Promise<void> {
  await app.tap('Analyze')
  await app.says('Analysis successfully')
  // The form has to be gone before the caller goes on, since the next section starts by tapping on
  // the map.
  await expect(app.control('Analyze')).toHaveCount(0)
  await map.hasTool('Process')
}

/** What a dataset of "Plan" holds once the application is closed: its fields, and the size of each object. */
async function kept(app: App, datasets: string[]) {
  const page = await openScript(app.context, 'exchange.ts')
  // The callback runs in the browser and can't see variables of the test, so the dataset names go
  // in as an argument.
  const found = await page.evaluate(async (names) => {
    const { data, planeSize } = exchange
    const path = '/Quorvi/User/Customer/Data/Datasource/Plan.pqb'
    await data.openDatasource(path)
    const of = async (dataset: string) => {
      const { count } = await data.dataset({ path, dataset })
      // Ids count from 1: a count of 2 gives [1, 2]. A dataset without a count gives no ids, and
      // so an empty list of sizes.
      const ids = Array.from({ length: count ?? 0 }, (_, place) => place + 1)
      const all = await data.features({ path, dataset }, ids)
      return all.map(({ geometry }) => Math.round(planeSize(geometry) * 10) / 10)
    }
    // Promise.all keeps the order of the names, which the expected sizes rely on.
    const sizes = await Promise.all(names.map(of))
    const bounds = { left: 0, bottom: 0, right: 100, top: 100 }
    const ref = { path, dataset: 'Interpolation' }
    const { crs } = await data.dataset(ref)
    // Five cells over 100 units make cells of 20, the resolution that the test enters in the form.
    const grid = await data.raster(ref, { bounds, crs, width: 5, height: 5 })
    // Cells run row by row from the top, five to a row: 20 is the first cell of the last row, 12
    // the third cell of the third row.
    return { sizes, depths: [grid.bands[0]![20]!, grid.bands[0]![12]!] }
  }, datasets)
  await page.close()
  return found
}

/** Keeps the device from answering which datasources there are, once, until `letGo` is called. */
function holdDatasources() {
  // Evaluated in the page, so it must not use anything from outside its own body.
  const post = Worker.prototype.postMessage as (message: { method?: string; args?: unknown[] }) => void
  Worker.prototype.postMessage = function (this: Worker, ...call: [{ method?: string; args?: unknown[] }]) {
    const [{ method, args = [] }] = call
    if (method !== 'list' || !/Datasource\/?$/.test(String(args[0]))) return post.apply(this, call)
    // Putting the real method back before holding the message is what limits this to one request;
    // later ones pass straight through.
    Worker.prototype.postMessage = post
    Object.assign(window, { letGo: () => post.apply(this, call) })
  }
}

test('analyses make new datasets on top of the map, and keep those that there were @both', async ({
  app,
  map,
}) => {
  await map.start({ tile: 'Data Processing', module: 'MAP_ANALYST', make: 'makePlan' })

  await app.tap('Analysis')
  await app.settled()
  await app.picture('table')
  await app.tap('Buffer Analysis')
  await expect(row(app, 'Source Data', 'Dataset')).toContainText('Road')
  await pick(app, 'Buffer Type', 'Flat', 'Left')
  await app.settled()
  await app.picture('buffer')
  await analyse(app, map)
  await app.picture('made')

  await app.tap('Analysis')
  // Must be in place before the form opens. The choices below are then made while the list is
  // still unanswered, and the late answer must not overwrite them, which the later check for
  // "Sites" proves.
  await app.page.evaluate(holdDatasources)
  await app.tap('Multi-Buffer Analysis')
  await pick(app, 'Source Data', 'Datasource', 'Plan')
  await pick(app, 'Source Data', 'Dataset', 'Sites')
  await app.page.evaluate(() => (window as unknown as { letGo(): void }).letGo())
  await app.press(row(app, 'Radius', 'Radius'))
  await app.settled()
  await app.picture('radiuses')
  await app.field('Start Value').fill('0')
  await app.tap('Done')
  await expect(row(app, 'Radius', 'Radius')).toContainText('0 – 30 m')
  await app.tap('Ring Buffer')
  await app.press(row(app, 'Radius', 'Radius'))
  // A start of 0 has to come back as 0, not as an empty field.
  await expect(app.field('Start Value')).toHaveValue('0')
  await app.field('Start Value').fill('10')
  await app.tap('Range Count')
  await app.field('Range Count').fill('2')
  await app.tap('Done')
  await expect(row(app, 'Radius', 'Radius')).toContainText('10 – 30 m')
  await expect(row(app, 'Source Data', 'Dataset')).toContainText('Sites')
  await expect(row(app, 'Result Data', 'Dataset')).toContainText('Buffer_1')
  await analyse(app, map)

  await app.tap('Analysis')
  await app.tap('Thiessen Polygon')
  await pick(app, 'Source Data', 'Dataset', 'Sites')
  await app.tap('Custom Locale')
  await app.tapTooSoon('Analyze')
  await app.says('Please select a region')
  await app.press(row(app, 'Display Region Settings', 'Select Region'))
  await map.hasTool('Done')
  await map.touch(0, 40)
  await app.settled()
  await app.picture('select')
  await app.tap('Done')
  await expect(row(app, 'Display Region Settings', 'Select Region')).toContainText('Land')
  // Choosing a region leads out to the map and back, and the source chosen before must survive
  // that.
  await expect(row(app, 'Source Data', 'Dataset')).toContainText('Sites')
  await app.settled()
  await app.picture('thiessen')
  await analyse(app, map)
  await app.settled()
  await app.picture('polygons')

  await app.tap('Analysis')
  await app.tap('Thiessen Polygon')
  await pick(app, 'Source Data', 'Dataset', 'Sites')
  await app.tap('Custom Locale')
  await app.press(row(app, 'Display Region Settings', 'Draw Region'))
  await map.hasTool('Done')
  // Offsets to the right and downwards, so negative ones go left and up. Three corners make a
  // triangle whose true size hangs on the map's scale, which is why just the number of its
  // polygons is checked later.
  for (const [right, down] of [
    [-60, -60],
    [60, -60],
    [60, 60],
  ])
    await map.touch(right, down)
  await app.tap('Done')
  await analyse(app, map)

  await app.tap('Analysis')
  await app.tap('Overlay Analysis')
  await app.settled()
  await app.picture('methods')
  await app.tap('Intersect')
  await pick(app, 'Source Data', 'Dataset', 'New')
  await pick(app, 'Overlay Dataset', 'Dataset', 'Old')
  await app.settled()
  await app.picture('overlay')
  await analyse(app, map)

  await app.tap('Analysis')
  await app.tap('Interpolation Analysis')
  await pick(app, 'Source Data', 'Dataset', 'Depths')
  await expect(app.field('Right')).toHaveValue('100')
  await expect(app.field('Resolution')).toHaveValue('0.5')
  await app.field('Resolution').fill('0')
  await app.tapTooSoon('Next')
  await app.says('Please enter Resolution')
  // The grid is 100 wide, so 20 gives five cells a side.
  await app.field('Resolution').fill('20')
  await app.settled()
  await app.picture('grid')
  await app.tap('Next')
  await expect(app.field('Power')).toHaveValue('2')
  await app.settled()
  await app.picture('power')
  await analyse(app, map)
  await app.settled()
  await app.picture('depths')

  // Closed first, so that what is read next comes from storage and not from the memory of the
  // running application.
  await app.page.close()
  // Radii of 10 and 30 give π·10² ≈ 314.2 and π·(30² − 10²) ≈ 2513.3. Polygons lie slightly inside
  // the true circles, hence the somewhat smaller numbers.
  const ring = [314.1, 2512.9]
  const { sizes, depths } = await kept(app, [
    'Buffer',
    'Buffer_1',
    'Overlay',
    'Thiessen',
    'Thiessen_1',
    'Land',
  ])
  // In the lowest corner, and in the middle.
  expect(depths).toEqual([expect.closeTo(11.04, 2), expect.closeTo(25, 5)])
  // Same order as the names above. The rings occur twice, once for each of two sites, and the two
  // Thiessen polygons halve the land of 1,000,000. Buffer and Thiessen still have their own sizes
  // after the numbered datasets were made.
  expect(sizes).toEqual([
    [10_000],
    [...ring, ...ring],
    [2500],
    [500_000, 500_000],
    [expect.any(Number), expect.any(Number)],
    [1_000_000],
  ])
})
