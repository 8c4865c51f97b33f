import type { App } from './fixtures/app'
import { expect, type MapScreen, test } from './fixtures/mapScreen'
import { openScript } from './fixtures/openScript'
import type { Exchange } from './pages/exchange'

declare const exchange: Exchange

/** A row of a form, in the section of that name. */
const row = (app: App, section: string, name: string) =>
  app.page
    .getByRole('group', { name: section, exact: true })
    .getByRole('button', { name, exact: true })
    .and(app.inReach)

async function pick(app: App, section: string, name: string, entry: string): Promise<void> {
  await app.press(row(app, section, name))
  await app.tap(entry)
  await app.page.getByRole('dialog').getByRole('button', { name: 'Done' }).tap()
  await expect(app.page.getByRole('dialog')).toHaveCount(0)
}

/** Ends on the map, with the form and what led to it closed. */
async function analyse(app: App, map: MapScreen): Promise<void> {
  await app.tap('Analyze')
  await app.says('Analysis successfully')
  await expect(app.control('Analyze')).toHaveCount(0)
  await map.hasTool('Process')
}

/** What a dataset of "Plan" holds once the application is closed: its fields, and the size of each object. */
async function kept(app: App, datasets: string[]) {
  const page = await openScript(app.context, 'exchange.ts')
  const found = await page.evaluate(async (names) => {
    const { data, planeSize } = exchange
    const path = '/Quorvi/User/Customer/Data/Datasource/Plan.pqb'
    await data.openDatasource(path)
    const of = async (dataset: string) => {
      const { count } = await data.dataset({ path, dataset })
      const ids = Array.from({ length: count ?? 0 }, (_, place) => place + 1)
      const all = await data.features({ path, dataset }, ids)
      return all.map(({ geometry }) => Math.round(planeSize(geometry) * 10) / 10)
    }
    return Promise.all(names.map(of))
  }, datasets)
  await page.close()
  return found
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
  await app.tap('Multi-Buffer Analysis')
  await pick(app, 'Source Data', 'Dataset', 'Sites')
  await app.press(row(app, 'Radius', 'Radius'))
  await app.settled()
  await app.picture('radiuses')
  await app.tap('Range Count')
  await app.field('Range Count').fill('2')
  await app.tap('Done')
  await expect(row(app, 'Radius', 'Radius')).toContainText('10 – 30 m')
  await app.tap('Ring Buffer')
  await expect(row(app, 'Result Data', 'Dataset')).toContainText('Buffer_1')
  await analyse(app, map)

  await app.tap('Analysis')
  await app.tap('Thiessen Polygon')
  await pick(app, 'Source Data', 'Dataset', 'Sites')
  await app.tap('Custom Locale')
  await app.tap('Analyze')
  await app.says('Please select a region')
  await app.press(row(app, 'Display Region Settings', 'Select Region'))
  await map.hasTool('Done')
  await map.touch(0, 40)
  await app.settled()
  await app.picture('select')
  await app.tap('Done')
  await expect(row(app, 'Display Region Settings', 'Select Region')).toContainText('Land')
  await expect(row(app, 'Source Data', 'Dataset')).toContainText('Sites')
  await app.settled()
  await app.picture('thiessen')
  await analyse(app, map)
  await app.settled()
  await app.picture('polygons')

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

  await app.page.close()
  const ring = [314.1, 2512.9]
  expect(await kept(app, ['Buffer', 'Buffer_1', 'Overlay', 'Thiessen', 'Land'])).toEqual([
    [10_000],
    [...ring, ...ring],
    [2500],
    [500_000, 500_000],
    [1_000_000],
  ])
})
