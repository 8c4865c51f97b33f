import { expect, test } from './fixtures/mapScreen'

test('looking at a map leaves it as it was @both', async ({ app, map }) => {
  await map.start()
  await app.picture('map')
  await map.back()
  await expect(app.control('Map View')).toBeVisible()
})
