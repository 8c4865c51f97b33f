import { expect, test } from './fixtures/townMap'

/** On the ring road north of the old town, and in Amo Vai. */
const [ring, amo] = [
  [10.001, 50.0029],
  [10.0073, 49.9985],
] as const

test('a way over roads is planned on the map, told, and kept for the next time', async ({ app, map }) => {
  await map.start()
  await map.planRoute(ring, amo)
  await app.tap('Route Analyst')
  await app.tap('Road Details')
  // Measured on the plan of the town: 491 m, 128 m and 224 m. A layout unit is 3 m here.
  await expect(app.page.getByText(/^Distance:8[34]\d(\.\d+)?m$/)).toBeVisible()
  const roads = app.page.getByRole('list', { name: 'Road Details' }).getByRole('listitem')
  await expect(roads).toHaveText([
    'Starting from the initial point',
    /^Going straight 4[89]\d\.\d\dm and then turn left$/,
    /^Going straight 12\d\.\d\dm and then turn right$/,
    /^Going straight 2[23]\d\.\d\dm$/,
    'Arriving at the destination',
  ])
  await app.picture('turns')

  await map.reopen('Navigation')
  await app.tap('Navigate')
  const kept = app.page.getByRole('button', { name: /^Start Point\(10\.001\d*,50\.002\d*\)---Destination/ })
  await app.press(kept)
  await app.tap('Route Analyst')
  await expect(app.page.getByText(/^Distance:8[34]\d/)).toBeVisible()
  // The same way again is nothing new.
  await app.press(app.control('Page back'))
  await app.tap('Navigate')
  await expect(kept).toHaveCount(1)
  await app.tap('Clear History')
  await expect(kept).toHaveCount(0)
})
