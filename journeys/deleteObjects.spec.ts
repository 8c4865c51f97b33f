/*
 * Deletes an object and names a text by tapping through the app as a user does, then reads the
 * stored datasets to see what really changed. The map is made anew at the start of each test, and
 * the taps are given in map coordinates.
 */
import { expect, test } from './fixtures/land'

test('an object is deleted only after a question, and stays deleted @both', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('Surveying', 'MAP_COLLECTION', viewport!)
  const dialog = app.page.getByRole('dialog', { name: /delete the Object\?$/ })
  await app.tap('Edit')
  await map.tapAt([0.005, 0.012])
  await app.tap('Delete')
  // After "Cancel" the object must still be chosen, as the next "Delete" comes without another tap
  // on the map.
  await app.press(dialog.getByRole('button', { name: 'Cancel' }))
  await expect(dialog).toBeHidden()
  await app.tap('Delete')
  await app.picture('question')
  await app.press(dialog.getByRole('button', { name: 'Delete' }))
  await app.says('Deleted Successfully')
  // The tool waits for the next object.
  await map.tapAt([0.005, 0.005])
  await expect(app.control('Split')).toBeVisible()
  await app.picture('next')

  // The road is gone, while the parcel that was merely tapped afterwards is still there.
  expect(await map.stored('Datasource/Field.pqb', 'Roads')).toEqual([])
  expect(await map.stored('Datasource/Field.pqb', 'Parcels')).toHaveLength(1)
})

test('a text on the map has a name that can be stored, and the back key writes none', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('Map View', 'MAP_EDIT', viewport!)
  await app.tap('Mark')
  await app.tap('Create Text')
  await map.tapAt([0.002, 0.008])
  const field = app.page.getByRole('textbox')
  await field.fill('a/b')
  await app.tapTooSoon('Confirm')
  await app.picture('refused')
  await expect(field).toHaveValue('a/b')
  // Drops the refused text. Had the back key stored a label, the list at the end would hold more
  // than "Gate".
  await map.backKey()
  await expect(field).toHaveCount(0)
  await map.tapAt([0.002, 0.008])
  await field.fill('Gate')
  await app.tap('Confirm')
  await expect(field).toHaveCount(0)
  expect(await map.stored('Label/Label_Customer#.pqb', 'Default_Tagging')).toMatchObject([{ text: 'Gate' }])
})
