import { expect, test } from './fixtures/land'
import { testCamera } from './fixtures/testCamera'

const marks = 'Label/Label_Customer#.pqb'

test.beforeEach(async ({ context }) => {
  await context.addInitScript(testCamera)
  await context.grantPermissions(['geolocation'])
  await context.setGeolocation({ longitude: 0.005, latitude: 0.002, accuracy: 4 })
})

test('a photo stands on the map where it was taken, with its name, after a restart, too @both', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('Map View', 'MAP_EDIT', viewport!)
  await app.tap('Tools')
  await app.picture('tools')
  await app.tap('Camera')
  await expect(app.control('Take photo')).toBeEnabled()
  await app.settled()
  await app.picture('camera')
  await app.tap('Take photo')
  await expect(app.control('Confirm')).toBeVisible()
  await app.settled()
  await app.picture('review')
  await app.tap('Confirm')
  await app.says('Collect Success')
  const photo = app.page.getByRole('button', { name: /^20\d\d-/ }).and(app.inReach)
  await expect(photo).toBeVisible()
  await app.settled()
  await app.picture('callout')
  await app.press(photo)
  await app.press(app.page.getByRole('button', { name: /^Name/ }))
  await app.field().fill('Pump 7')
  await app.picture('name')
  await app.tap('Confirm')
  await expect(app.page.getByText('Pump 7')).toBeVisible()
  await app.settled()
  await app.picture('edit')
  await app.tap('Save')
  await app.says('Saved Successfully')

  await app.restart()
  await map.open()
  await expect(app.control('Pump 7')).toBeVisible()
  await app.tap('Attribute')
  await expect(app.page.getByText('Pump 7').and(app.inReach)).toBeVisible()
  await app.picture('table')
  await app.press(app.page.getByText('View', { exact: true }).and(app.inReach))
  await app.press(app.page.getByRole('button', { name: /jpg$/ }).and(app.inReach))
  await app.picture('viewer')
  expect(await map.stored(marks, 'Default_Tagging')).toMatchObject([
    { geometry: { coordinates: [0.005, 0.002] } },
  ])
})
