/*
 * Converts datasets between coordinate systems and assigns a system to data that have a wrong one
 * or none. The tests work through the forms with `pick`, `row` and `search`, and then leave the
 * application: `stored` opens the datasource on a page of its own and returns codes and
 * coordinates. So the results are judged by what was written to the file and not by what the
 * screen says.
 */
import { join } from 'node:path'
import { home } from '../host/home.mjs'
import type { App } from './fixtures/app'
import { pick, row } from './fixtures/form'
import { agree, back } from './fixtures/home'
import { expect, test } from './fixtures/mapScreen'
import { openScript } from './fixtures/openScript'
import type { Exchange } from './pages/exchange'
import type { Field } from './pages/field'

/**
 * Both constants live in pages opened by `openScript`; in this module they are types only, usable
 * inside `page.evaluate`.
 */
declare const exchange: Exchange
declare const field: Field

const path = '/Quorvi/User/Customer/Data/Datasource/Field.pqb'

/** Ends the application, and reads the code and the first place of datasets out of their file. */
async function stored(app: App, ...datasets: string[]): Promise<(number | undefined)[][]> {
  // After this `app.page` is closed, so a test can call `stored` only as its last step, with all
  // the datasets it wants to see.
  await app.page.close()
  const page = await openScript(app.context, 'exchange.ts')
  // The callback runs in the browser and sees nothing of this module, so the path and the names
  // are handed in as its argument.
  return page.evaluate(
    async ([path, datasets]) => {
      const { data } = exchange
      await data.openDatasource(path)
      const read = async (dataset: string) => {
        const [well] = await data.features({ path, dataset }, [1])
        const { crs } = await data.dataset({ path, dataset })
        // One flat list for each dataset, the code before the coordinates, such as 4326, 116.39,
        // 39.9.
        return [crs.code, ...(well!.geometry!.coordinates as number[])]
      }
      return Promise.all(datasets.map(read))
    },
    [path, datasets] as const,
  )
}

const sample = (ending: string) => join(home, `journeys/fixtures/data/wells.${ending}`)

async function search(app: App, text: string): Promise<void> {
  const field = app.field('Please enter key words')
  await field.fill(text)
  // The search before takes the focus from the field, on a busy machine only now.
  await field.press('Enter')
}

test('a dataset is converted into a system out of the catalogue, and stays as it was itself @both', async ({
  app,
  map,
}) => {
  await map.start({ tile: 'Data Processing', module: 'MAP_ANALYST' })
  await app.tap('Process')
  await expect(app.control('Rapid Registration')).toBeVisible()
  await app.settled()
  await app.picture('process')
  const title = app.page.getByText('Projection Transformation')
  // A title that is cut off would have more height to scroll than it shows; a difference of zero
  // means that all its lines fit.
  expect(await title.evaluate(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight)).toBe(0)
  await app.tap('Projection Transformation')

  await pick(app, 'Source Data', 'Datasource', 'Field')
  await pick(app, 'Source Data', 'Dataset', 'Wells')
  await app.press(row(app, 'Source Data', 'Source Coords'))
  for (const fact of ['WGS 84', 'degree']) await expect(app.page.getByText(fact).last()).toBeVisible()
  await app.picture('source')
  await map.backKey()
  await pick(app, 'Reference system conversion settings', 'Convert method', 'Position Vector (7-para)')
  await app.press(row(app, 'Reference system conversion settings', 'Parameter Setting'))
  await expect(app.field('Offset X')).toBeVisible()
  await app.settled()
  await app.picture('parameters')
  await map.backKey()
  await app.tap('Save as')

  await app.press(row(app, 'Result Settings', 'Target Coords'))
  await search(app, 'Atlantis')
  await expect(app.page.getByText('No data')).toBeVisible()
  await search(app, 'utm zone 50n')
  const systems = app.page.getByRole('radio').and(app.inReach)
  await expect(systems.first()).toHaveAccessibleName(/UTM zone 50N/)
  await search(app, 'UTM germany')
  await expect(systems.first()).toHaveAccessibleDescription(/Germany/)
  await search(app, 'utm')
  await expect(systems).toHaveCount(20)
  await app.settled()
  await app.picture('catalogue')
  await systems.last().scrollIntoViewIfNeeded()
  // The list starts with 20 systems and has to grow when its last row comes into view.
  await expect.poll(() => systems.count()).toBeGreaterThan(20)
  await app.tap('Done')
  // None of the systems is chosen yet, so Done has to refuse and leave the catalogue open for the
  // next search.
  await app.says('Please selectTarget Coords')
  await search(app, '3857')
  await app.tap('WGS 84 / Pseudo-Mercator')
  await app.tap('Done')
  await expect(row(app, 'Result Settings', 'Target Coords')).toContainText('Pseudo-Mercator')
  await expect(row(app, 'Result Settings', 'Dataset')).toContainText('Wells_1')
  await app.settled()
  await app.picture('form')
  await app.tap('Done')
  await app.says('Convert success')

  const [before, made] = await stored(app, 'Wells', 'Wells_1')
  // The source keeps its code and its place, because the result went into `Wells_1`.
  expect(before).toEqual([4326, 116.39, 39.9])
  // Pseudo-Mercator multiplies the longitude in radians by 6378137 m, which makes 12956475.533 out
  // of 116.39 degrees. Two digits allow a difference of 5 mm.
  expect(made).toEqual([3857, expect.closeTo(12956475.533, 2), expect.closeTo(4851421.175, 2)])
})

test('a dataset is told its datum, and seven numbers lead it to another one', async ({ app, map }) => {
  const page = await openScript(app.context, 'field.ts')
  await page.evaluate(() => field.makeFieldMap('MAP_ANALYST'))
  await page.close()
  await app.open()
  await app.tap('Profile')
  for (const name of ['Data', 'Field', 'Menu: Wells', 'Set projection']) await app.tap(name)
  // Lambert-93 is meant for France, and the wells lie at 116.39 degrees east, so choosing it has
  // to raise the warning. After No the catalogue is still there for another search.
  await search(app, '2154')
  await app.tap('RGF93 v1 / Lambert-93')
  await app.tap('Done')
  await expect(app.page.getByText('far from the area')).toBeVisible()
  await app.settled()
  await app.picture('far')
  await app.tap('No')
  await search(app, 'wgs 72')
  await app.tap('WGS 72')
  await app.tap('Done')
  await app.says('Set Successfully')
  await app.restart()

  await map.open('Data Processing')
  for (const name of ['Process', 'Projection Transformation']) await app.tap(name)
  await pick(app, 'Source Data', 'Datasource', 'Field')
  await pick(app, 'Source Data', 'Dataset', 'Wells')
  await expect(row(app, 'Source Data', 'Source Coords')).toContainText('WGS 72')
  const settings = 'Reference system conversion settings'
  // Unlike in the test before, `Save as` is not tapped, so the conversion changes `Wells` itself,
  // and that is the dataset read at the end.
  await pick(app, settings, 'Convert method', 'Position Vector (7-para)')
  await app.press(row(app, settings, 'Parameter Setting'))
  await app.field('Ratio Difference').fill('0.219')
  await app.field('Rotation Angle (second) Z').fill('0.554')
  await app.field('Offset Z').fill('4.5')
  await app.tap('Done')
  await app.press(row(app, 'Result Settings', 'Target Coords'))
  await search(app, '4326')
  await app.tap('WGS 84')
  await app.tap('Done')
  await expect(row(app, 'Result Settings', 'Target Coords')).toContainText('WGS 84')

  // The worker that does it never gets its program: there is time to think better of it.
  await app.page.route(/side\.worker/, () => {})
  // The request for the worker is neither answered nor refused, so the conversion hangs and Cancel
  // can be tapped without a race.
  await app.tap('Done')
  await app.says(/Convertting \d+%/)
  await app.tap('Cancel')
  await expect(app.page.getByRole('progressbar')).toHaveCount(0)
  // Has to come before the second Done, whose request for the worker must get through. The
  // settings in the form are still those from before Cancel.
  await app.page.unroute(/side\.worker/)
  await app.tap('Done')
  await app.says('Convert success')
  const [[code, x, y] = []] = await stored(app, 'Wells')
  // Times 3600 turns degrees into seconds of arc. A turn of 0.554 seconds about the Z axis moves
  // the longitude by just that. The offset of 4.5 m along the axis moves the point north by 4.5
  // times the cosine of 39.9 degrees, about 3.5 m, or 0.11 seconds at some 31 m each; the change
  // of ellipsoid adds a little, hence 0.12 with a tolerance of 0.05.
  expect([code, (x! - 116.39) * 3600, (y! - 39.9) * 3600]).toEqual([
    4326,
    expect.closeTo(0.554, 3),
    expect.closeTo(0.12, 1),
  ])
})

test('data that come without a coordinate system say so, and take that of a file', async ({ app, map }) => {
  await app.open()
  await agree(app)
  for (const name of ['Profile', 'Data', 'Menu', 'Create Datasource']) await app.tap(name)
  await app.field().fill('Field')
  await app.tap('Confirm')
  await expect(app.control('Field')).toBeVisible()
  await back(app)
  await app.tap('Import')
  const chooser = app.page.waitForEvent('filechooser')
  await app.tap('Add files')
  // The `prj`, which would name the coordinate system, is held back here and handed in later
  // through `From File`.
  await (await chooser).setFiles(['shp', 'shx', 'dbf'].map(sample))
  for (const name of ['wells', 'Import Data', 'Field']) await app.tap(name)
  await expect(app.page.getByText('Nobody knows yet')).toBeVisible({ timeout: 60_000 })
  await app.settled()
  await app.picture('unplaced')
  await app.tap('Set projection')
  await app.tap('Copy')
  const prj = app.page.waitForEvent('filechooser')
  await app.tap('From File')
  await (await prj).setFiles(sample('prj'))
  await expect(app.page.getByText('WGS 84').first()).toBeVisible()
  await app.settled()
  await app.picture('from file')
  await app.tap('Done')
  await app.says('Set Successfully')

  // No map shows them yet.
  await app.restart()
  await map.open('Data Processing')
  for (const name of ['Process', 'Projection Transformation']) await app.tap(name)
  await pick(app, 'Source Data', 'Datasource', 'Field')
  // The dataset has its name from the files, in lower case. The first index takes the only dataset
  // asked for, the second its code.
  expect((await stored(app, 'wells'))[0]![0]).toBe(4326)
})
