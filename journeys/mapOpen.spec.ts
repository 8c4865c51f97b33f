/*
 * Drives a browser through opening, watching and leaving the map, and judges it by messages,
 * visible controls and the stored map file. The state a test needs is prepared through
 * `map.start`, whose `more` hook gets the page to put files and datasets in place. From there a
 * test leaves with `map.back` or comes again with `map.reopen`, which shows what outlasted the
 * visit. The global `field` lives in the browser page, so it can be used only inside callbacks
 * given to `page.evaluate`.
 */
import type { App } from './fixtures/app'
import { expect, test } from './fixtures/mapScreen'
import type { Field } from './pages/field'

declare const field: Field

test('looking at a map leaves it as it was @both', async ({ app, map }) => {
  await map.start()
  const written = () => app.files.written('Quorvi/User/Customer/Data/Map/FieldMap.xml')
  let first = 0
  // `start` has already opened the map for the first visit, so only the second and third reopen
  // it. Several rounds show that neither a fresh nor a reopened map counts as changed.
  for (const visit of [1, 2, 3]) {
    if (visit > 1) await map.reopen()
    await map.back()
    await app.says('Closing')
    await expect(app.control('Map View')).toBeVisible()
    await expect(app.page.getByText('Would you like to save your changes?')).toHaveCount(0)
    // Takes the time of writing on the first visit alone: once `first` is not 0, the right side is
    // not even evaluated. The later visits must leave that time as it was.
    first ||= await written()
  }
  expect(await written()).toBe(first)
  const file = (await app.files.text('Quorvi/User/Customer/Data/Map/FieldMap.xml')) ?? ''
  // The name ends at the `@`, so `Wells@Field` gives `Wells`. Sorting below makes the check
  // independent of the order of the layers.
  const layers = [...file.matchAll(/<vector name="(\w+)@/g)].map(([, name]) => name)
  expect(layers.sort()).toEqual(['Parcels', 'Roads', 'Wells'])
})

test('a tap gives the map the whole screen, the next one brings all around it back @both', async ({
  app,
  map,
}) => {
  await map.start()
  const tab = app.page.getByRole('tab', { name: 'Layer', selected: false })
  const around = [app.control('Zoom in'), tab, app.control('Undo')]
  const isAround = async () => {
    for (const control of around) await expect(control).toBeInViewport({ ratio: 0.9 })
  }
  await map.touch()
  for (const control of around) await expect(control).not.toBeInViewport()
  await map.touch()
  await isAround()

  // Two taps in quick succession must end where they began. The pause lets a late reaction to
  // either of them show itself before the controls are checked.
  await map.touch()
  await map.touch()
  await app.page.waitForTimeout(600)
  await isAround()

  await app.tap('Layer')
  await map.return()
  await isAround()
})

const missing = (app: App) => app.page.getByRole('status').filter({ hasText: 'this data is missing' })

test('a map without its data opens, and says what is missing', async ({ app, map }) => {
  await map.start({
    more: (page) =>
      page.evaluate(() => field.files.remove('/Quorvi/User/Customer/Data/Datasource/Field.pqb')),
  })
  // The `$` matters: nothing else may be listed after `Field`.
  await expect(missing(app)).toContainText(/:\s*Field$/)
})

test('a map names the datasets that have gone, but knows one whose name changed as the device died @both', async ({
  app,
  map,
}) => {
  await map.start({
    more: (page) =>
      page.evaluate(async () => {
        const { data, account } = await field.engine()
        const path = `${account}/Data/Datasource/Field.pqb`
        const move = { from: { path, dataset: 'Roads' }, to: { dataset: 'Streets' } }
        // The note about the new name is written before the dataset is renamed, and nothing clears
        // it here. That is the state a device leaves behind when it dies in the middle of
        // renaming.
        await field.files.write('/Quorvi/NewNames/1.json', JSON.stringify({ account, name: { move } }))
        await data.renameDataset(move.from, 'Streets')
        for (const gone of ['Wells', 'Parcels']) await data.deleteDataset(path, gone)
      }),
  })
  // Only the two deleted datasets may be named. `Roads` must be found again under `Streets`, so
  // neither name may follow the colon.
  await expect(missing(app)).toContainText(/:\s*Wells \(Field\)\s*Parcels \(Field\)$/)
  await app.picture('missing data')
  await app.tap('Layer')
  for (const layer of ['Wells', 'Streets', 'Parcels']) await expect(app.control(layer)).toBeVisible()
})

test('a walk that was cut off is offered at the next map, and kept', async ({ app, map, context }) => {
  await context.grantPermissions(['geolocation'])
  await map.start({
    async more(page) {
      await page.evaluate(async () => {
        await field.OCollector.setDataset({ layerPath: 'Roads@Field' })
        await field.OCollector.initCollect(field.OVCollectorType.LINE_GPS_POINT)
      })
      for (const longitude of [116.39, 116.4]) {
        // The device is moved before each point is taken, so the line gets two different ends.
        await context.setGeolocation({ longitude, latitude: 39.902 })
        await page.evaluate(() => field.OCollector.addGPSPoint())
      }
    },
  })
  await expect(app.page.getByText(/Roads/)).toBeVisible()
  await app.picture('unfinished track')
  await app.tap('Save')
  await app.says('Saved Successfully')
  await map.reopen()
  // Saving must also clear the unfinished walk, or the next map would offer it again.
  await expect(app.page.getByText(/never saved/)).toHaveCount(0)
  await app.picture('track on the map')
})
