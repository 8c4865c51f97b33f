/*
 * Slows the processor sixfold and taps the map straight after choosing a tool, without waiting for
 * it to be ready, then compares the stored points with the touches.
 */
import { expect, test } from './fixtures/land'

test('on a slow device no touch is lost while the tool that was just chosen gets ready', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('Surveying', 'MAP_COLLECTION', viewport!)
  const processor = await app.context.newCDPSession(app.page)
  await processor.send('Emulation.setCPUThrottlingRate', { rate: 6 })
  await app.tap('Collect')
  await app.tap('GNSS control point')
  await map.tapAt([0.001, 0.014])
  await app.tap('Submit')
  await map.tapAt([0.002, 0.014])
  await app.tap('Submit')
  await app.press(app.page.getByRole('toolbar').getByRole('button', { name: 'Cancel', exact: true }))
  await app.tap('Edit')
  await map.tapAt([0.005, 0.005])
  await expect(app.control('Split')).toBeVisible()

  const points = await map.stored('Datasource/Land_collection.pqb', 'marker_2')
  const at = (x: number) => ({ geometry: { coordinates: [expect.closeTo(x, 4), expect.closeTo(0.014, 4)] } })
  // The arrays must also be equally long, so a touch stored twice fails as well as a lost one.
  expect(points).toMatchObject([at(0.001), at(0.002)])
})
