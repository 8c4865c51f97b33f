/*
 * Follows a changed layer style through a page that goes away before saving. The change must be
 * kept as a draft while the map file stays untouched, be offered when the map is opened again, and
 * reach the file only with Save. Positions collected earlier lie unsaved all the while, so the
 * test also sees in what order the two questions come.
 */
import { expect, test } from './fixtures/mapScreen'
import type { Field } from './pages/field'

declare const field: Field

const file = 'Quorvi/User/Customer/Data/Map/FieldMap.xml'
const tile = 'Thematic Map'

test('a restyled layer outlives the page, waits for Save, and other work is asked about after it', async ({
  app,
  map,
  context,
}) => {
  await context.grantPermissions(['geolocation'])
  await map.start({
    tile,
    module: 'MAP_THEME',
    async more(page) {
      await context.setGeolocation({ longitude: 116.39, latitude: 39.902 })
      await page.evaluate(async () => {
        // Leaves one recorded position that is never submitted, which gives the map something else
        // to ask about.
        await field.OCollector.setDataset({ layerPath: 'Wells@Field' })
        await field.OCollector.initCollect(field.OVCollectorType.POINT_GPS)
        await field.OCollector.addGPSPoint()
      })
    },
  })
  const question = (text: RegExp) => app.page.getByRole('menu', { name: text })
  await expect(question(/Positions that were never saved/)).toBeVisible()
  await app.tap('Cancel')

  await app.tap('Layer')
  await app.tap('Layer Style Roads')
  const tool = app.page.getByRole('toolbar')
  await expect(tool.getByRole('button', { name: 'Commit' })).toBeInViewport()
  // The menu can be open already, and pressing its button would then do harm, not good.
  if (!(await app.page.getByRole('listbox').isVisible()))
    await app.press(tool.getByRole('button', { name: 'Menu' }))
  await app.tap('Color')
  await app.press(app.control('#FF0000').first())
  await app.press(tool.getByRole('button', { name: 'Commit' }))
  // The draft is written some time after Commit, so reopening has to wait for it.
  await expect.poll(() => app.files.list('Quorvi/User/Customer/Data/Drafts')).toHaveLength(1)
  const before = await app.files.text(file)

  await map.reopen(tile)
  await expect(question(/changes to the map/)).toBeVisible()
  // Only one question may stand on the screen; the one about positions has to wait its turn.
  await expect(app.page.getByRole('menu')).toHaveCount(1)
  await app.picture('unsaved map')
  await app.tap('Continue with the changes')
  await expect(question(/Positions that were never saved/)).toBeVisible()
  await app.tap('Cancel')
  await app.picture('map goes on')
  // Taking the changes up again alters what is on the screen, not the file.
  expect(await app.files.text(file)).toBe(before)

  await map.back()
  await app.tap('Save')
  await app.says('Saved Successfully')
  const after = (await app.files.text(file)) ?? ''
  // The colour is missing in the file before saving and present after it, so it was Save that
  // wrote it.
  expect([before?.includes('#FF0000'), after.includes('#FF0000')]).toEqual([false, true])
  await map.reopen(tile)
  await expect(question(/Positions that were never saved/)).toBeVisible()
  await app.picture('saved map')
})
