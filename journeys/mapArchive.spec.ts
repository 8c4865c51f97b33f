/*
 * Takes one map through the app's own screens: it is saved to the device as a zip, deleted in a
 * batch, and brought back from the very bytes that were saved. The archive is held in the test's
 * memory between the two halves, so the import has nothing else to draw on once the map folders
 * are empty. The list of recent maps is looked at last.
 */
import { expect, test } from './fixtures/mapScreen'
import type { Field } from './pages/field'

declare const field: Field

test('a map travels as an archive: exported, deleted, and imported with all its data', async ({
  app,
  map,
}) => {
  await map.start({
    more: (page) =>
      page.evaluate(async () => {
        await field.OMap.keepMapChanges('MAP_EDIT')
        await field.OMap.setLayerVisible('Roads@Field', false)
        await field.OMap.leaveMapChanges()
      }),
  })
  await expect(app.page.getByRole('menu', { name: /changes to the map/ })).toBeVisible()
  await app.tap('Cancel')
  await map.back()
  await app.tap('Profile')
  await app.tap('Map')
  await app.tap('Menu: FieldMap')
  await app.tap('Share Map')
  await app.tap('Local')
  const archive = await app.saved(() => app.tap('Save to device'))
  expect(archive.name).toBe('FieldMap.zip')

  await app.tap('Menu')
  await app.tap('Batch Operation')
  await app.tapTooSoon('Batch Delete')
  await app.says('Please select at least one item')
  await app.tap('Select All')
  await app.picture('batch')
  await app.tap('Batch Delete')
  await app.tap('Yes')
  await expect(app.control('FieldMap')).toHaveCount(0)
  // A function, since the folder is listed twice: empty after the deletion, filled after the
  // import.
  const maps = () => app.files.list('Quorvi/User/Customer/Data/Map')
  expect(await maps()).toEqual([])
  expect(await app.files.list('Quorvi/User/Customer/Data/Drafts')).toEqual([])
  await map.backKey()

  await app.tap('Import')
  // The wait starts before the tap; a chooser that opened earlier than the wait would be missed.
  const chooser = app.page.waitForEvent('filechooser')
  await app.tap('Add files')
  await (await chooser).setFiles([
    { name: archive.name, mimeType: 'application/zip', buffer: archive.content },
  ])
  await app.tap('FieldMap')
  await app.tap('Import Data')
  await app.says('Imported Successfully', { timeout: 60_000 })
  expect(await maps()).toContain('FieldMap.xml')
  await map.backKey()
  await app.tap('Home')
  await map.open()
  // It was opened last before it was deleted.
  await app.tap('Start')
  await app.tap('Recent')
  await expect(app.page.getByRole('heading', { name: 'Recent' })).toBeVisible()
  await expect(app.control('FieldMap')).toHaveCount(0)
})
