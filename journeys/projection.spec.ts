import type { App } from './fixtures/app'
import { expect, test } from './fixtures/mapScreen'
import { openScript } from './fixtures/openScript'
import type { Exchange } from './pages/exchange'

declare const exchange: Exchange

const field = '/Quorvi/User/Customer/Data/Datasource/Field.pqb'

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

async function search(app: App, text: string): Promise<void> {
  await app.field('Please enter key words').fill(text)
  await app.page.keyboard.press('Enter')
}

test('a dataset is converted into a system out of the catalogue, and stays as it was itself @both', async ({
  app,
  map,
}) => {
  await map.start({ tile: 'Data Processing', module: 'MAP_ANALYST' })
  await expect(app.control('Analysis')).toHaveCount(0)
  await app.tap('Process')
  await expect(app.control('Rapid Registration')).toBeVisible()
  await app.settled()
  await app.picture('process')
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
  await expect.poll(() => systems.count()).toBeGreaterThan(20)
  await app.tap('Done')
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

  await app.page.close()
  const page = await openScript(app.context, 'exchange.ts')
  const kept = await page.evaluate(async (path) => {
    const { data } = exchange
    await data.openDatasource(path)
    const of = async (dataset: string) => {
      const [well] = await data.features({ path, dataset }, [1])
      return [(await data.dataset({ path, dataset })).crs.code, ...(well!.geometry!.coordinates as number[])]
    }
    return { before: await of('Wells'), made: await of('Wells_1') }
  }, field)
  expect(kept.before).toEqual([4326, 116.39, 39.9])
  expect(kept.made).toEqual([3857, expect.closeTo(12956475.533, 2), expect.closeTo(4851421.175, 2)])
})
