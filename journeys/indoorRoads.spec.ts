/*
 * Collects ways inside a building, once drawn by hand and once walked, and checks that each is
 * kept with the floor the map showed. The application is used as a person would, then its page is
 * closed, and a script page in the same context reads what was kept through the global `kept`. The
 * way just made is the last in the list, hence `at(-1)`.
 */
import { openScript } from './fixtures/openScript'
import { stroke } from './fixtures/stroke'
import { expect, test } from './fixtures/townMap'
import { underWay, walkTo } from './fixtures/underWay'
import type { Kept } from './pages/kept'

declare const kept: Kept

test('a way drawn inside a building lies on the floor that the map shows', async ({ app, map }) => {
  await map.start()
  await app.tap('Collect')
  await app.tap('Indoor')
  // Refused as long as no building is near enough. The position and three steps of zoom below
  // bring one close.
  await app.says('Zoom in on a building on the map first.')
  await app.context.grantPermissions(['geolocation'])
  await app.context.setGeolocation({ longitude: 10.0106, latitude: 49.9997 })
  await app.tap('My position')
  for (let step = 0; step < 3; step++) await app.tap('Zoom in')
  await app.tap('Increment Road')
  await app.tap('By Hand')
  await map.hasTool('Commit')
  await stroke(app.page, [
    { x: 150, y: 400 },
    { x: 250, y: 400 },
  ])
  await app.tap('Commit')
  await app.press(app.page.getByRole('toolbar').getByRole('button', { name: 'Cancel', exact: true }))
  await expect(app.control('Collect')).toBeInViewport()
  await app.page.close()
  const page = await openScript(app.context, 'kept.ts')
  const { 'Indoor ways': ways } = await page.evaluate(() => kept.objectsIn('Mola Centro'))
  // Nobody has chosen a floor in this journey, so F1 is the one the map showed by itself.
  expect(ways?.at(-1)).toMatchObject({ kind: 'LineString', values: { floor: 'F1' } })
})

test('a way that was walked upstairs is kept there, also when the page died on the way', async ({
  app,
  map,
}) => {
  await app.context.grantPermissions(['geolocation'])
  await app.context.setGeolocation({ longitude: 10.0106, latitude: 49.9997 })
  await map.start()
  await map.lookAtMall()
  await app.tap('F2')
  await app.tap('Tools')
  await app.tap('Distance Measurement')
  await map.hasTool('Cancel')
  // Whoever measures inside sees the length beside the floors.
  const floors = (await app.page.getByRole('radiogroup').boundingBox())!
  expect((await map.scale.boundingBox())?.x).toBeGreaterThan(floors.x + floors.width)
  await app.tap('Cancel')
  await app.tap('Collect')
  await app.tap('Indoor')
  await app.tap('By Track')
  await app.tap('Begin')
  await underWay(app, 1)
  await walkTo(app, [10.0106, 49.9998])
  // The walk isn't saved yet when the page is opened anew, so both places and the floor have to
  // come from what was kept on the way.
  await map.reopen('Navigation')
  await app.tap('Save')
  await underWay(app, 0)
  // The map showed the ways only for the walk.
  await app.tap('Layer')
  // Shows that the list of layers is there. Without it, the absence checked next would also hold
  // for a list that hasn't opened.
  await expect(app.page.getByText('Names', { exact: true })).toBeVisible()
  await expect(app.page.getByText('Indoor ways@')).toHaveCount(0)
  await app.page.close()
  const page = await openScript(app.context, 'kept.ts')
  const { 'Indoor ways': ways } = await page.evaluate(() => kept.objectsIn('Mola Centro'))
  // The walk began at 49.9997 and went on to 49.9998. Six digits tell the two apart, which the
  // usual two would not; the first place may be anything.
  expect(ways?.at(-1)).toMatchObject({
    places: [expect.anything(), [expect.closeTo(10.0106), expect.closeTo(49.9998, 6)]],
    values: { floor: 'F2' },
  })
})
