/*
 * Enters the camera tiles with phones that ask, phones that refuse, a phone that only knows its
 * position and a device without a camera. Each test sets up the device before it opens the app,
 * since the tiles ask for the camera on entering. Counting the videos that play shows whether the
 * picture runs and comes back after a tool is left. The later tests compare the map file, the
 * settings and the scale before and after, to see what leaving or restarting changes.
 */
import type { Page } from '@playwright/test'
import { agree } from './fixtures/home'
import { expect, test } from './fixtures/mapScreen'
import { bringAskingPhone, bringPlainPhone, refuse } from './fixtures/phones'

/**
 * The X field shows this longitude as 10.005 in the test that picks a point, so the two have to
 * change together.
 */
const place = { longitude: 10.005, latitude: 50, accuracy: 4 }

/** How many camera pictures run at this moment. */
const running = (page: Page) =>
  page.evaluate(() => [...document.querySelectorAll('video')].filter(({ paused }) => !paused).length)

test('a newcomer finds a page behind each tool of the camera tiles, and the picture again after it', async ({
  app,
  map,
  context,
}) => {
  await bringAskingPhone(context)
  await context.grantPermissions(['geolocation', 'camera'])
  await context.setGeolocation(place)
  await app.open()
  await agree(app)
  // Each inner list is one way of taps, from the tile's first screen to the page of a tool.
  const ways = {
    'AR Collection': [['AR Effect'], ['AR Tool', 'AR Picture', 'Sure']],
    'AR Mapping': [
      ['AR Measure', 'AR Ranging'],
      ['AR Mapping', 'High-Precision Collect', 'Sure'],
    ],
    'AR Analysis': [['AR Analyze', 'Target Classify']],
  }
  for (const [tile, tools] of Object.entries(ways)) {
    await map.open(tile)
    for (const way of tools) {
      // Exactly one picture: none means that it didn't return, two that the page before has kept
      // its own running.
      await expect.poll(() => running(app.page)).toBe(1)
      // A name can be there twice, as "AR Mapping" is both a tile and a tool, so the last match is
      // pressed.
      for (const name of way) await app.press(app.control(name).last())
      // "Scenery" belongs to the tile's first screen. Its absence shows that the tool's page has
      // really opened.
      await expect(app.control('Scenery')).toHaveCount(0)
      await expect.poll(() => running(app.page)).toBe(1)
      await app.settled()
      await app.picture(way.join(' '))
      await map.backKey()
      await expect(app.control('Scenery')).toBeVisible()
    }
    await map.backKey()
    await expect(app.control(tile)).toBeVisible()
  }
})

test('whoever has refused the camera or the sensors learns how to allow them, and is asked again', async ({
  app,
  map,
  context,
}) => {
  await bringAskingPhone(context)
  await app.open()
  await agree(app)
  // Goes from refusal to picture: the alert is there, the refusal is lifted, and trying again
  // starts the camera. The last line refuses the camera once more, so the next page meets the same
  // alert.
  const changeMind = async () => {
    await expect(app.page.getByRole('alert')).toContainText('Quorvi may not use the camera')
    await refuse(app.page)
    await app.tap('Try again')
    await expect.poll(() => running(app.page)).toBe(1)
    await refuse(app.page, 'camera')
  }
  await refuse(app.page, 'camera')
  await map.open('AR Analysis')
  await changeMind()
  for (const name of ['AR Analyze', 'Target Classify']) await app.tap(name)
  await changeMind()
  await map.backKey()
  await expect(app.control('Scenery')).toBeVisible()
  await map.backKey()

  await map.open('AR Mapping')
  for (const name of ['AR Measure', 'AR Ranging']) await app.tap(name)
  await changeMind()

  await app.restart()
  // Now the motion sensors are refused, and the message has to name them instead of the camera.
  await refuse(app.page, 'motion')
  await map.open('AR Mapping')
  for (const name of ['AR Measure', 'AR Ranging']) await app.tap(name)
  await app.says('Quorvi may not use the motion sensors')
})

test('whoever looks for their place on the map and turns back has the map as it was', async ({
  app,
  map,
  context,
}) => {
  await bringPlainPhone(context)
  await context.grantPermissions(['geolocation', 'camera'])
  await context.setGeolocation(place)
  await map.start({ tile: 'AR Collection', module: 'MAP_AR' })
  const file = 'Quorvi/User/Customer/Data/Map/FieldMap.xml'
  // Read before anything is touched, as the measure for the end of the test.
  const before = await app.files.written(file)
  for (const name of ['AR Tool', 'AR Picture', 'Map select point']) await app.tap(name)
  const x = app.field('X Coordinate')
  await expect(x).toHaveValue('10.005')
  await expect(app.control('Confirm')).toBeVisible()
  await map.touch(60, 60)
  // The touch has moved the point, but it isn't confirmed. Going back drops it, and the X field
  // has the old longitude again.
  await expect(x).not.toHaveValue('10.005')
  await app.picture('picking')
  await map.backKey()
  await expect(app.control('Sure')).toBeVisible()
  await expect(x).toHaveValue('10.005')
  await map.backKey()
  await expect.poll(() => running(app.page)).toBe(1)

  await app.tap('Layer')
  for (const layer of ['Wells', 'Roads', 'Parcels']) await expect(app.control(layer)).toBeVisible()
  await map.backKey()
  await expect(app.control('Scenery')).toBeVisible()
  // Nothing has changed, so nobody is asked.
  await map.backKey()
  await expect(app.control('AR Collection')).toBeVisible()
  // Equal content shows that looking for a place and turning back has written nothing new to the
  // map.
  expect(await app.files.written(file)).toBe(before)
})

test('after a restart, a camera tile has its settings, and its map is where it was left', async ({
  app,
  map,
  context,
}) => {
  await bringPlainPhone(context)
  await context.grantPermissions(['geolocation', 'camera'])
  await context.setGeolocation(place)
  await app.open()
  await agree(app)
  await map.open('AR Analysis')
  await app.press(app.control('Map').last())
  await expect(map.scale).toBeVisible()
  await app.tap('Setting')
  await app.tap('Detect Style')
  // One mode is switched off and the other left on, so the restart has to keep a changed setting
  // as well as an untouched one.
  await app.tap('Projection Mode')
  await expect(app.control('Projection Mode')).not.toBeChecked()
  await app.settled()
  await app.picture('style')
  await map.backKey()
  await map.return()
  await app.tap('My position')
  const world = await map.scale.textContent()
  for (let n = 0; n < 4; n++) await app.tap('Zoom in')
  await map.painted()
  const scale = await map.scale.textContent()
  // Makes sure that zooming had an effect. Otherwise the same scale after the restart would say
  // nothing about what was kept.
  expect(scale).not.toBe(world)
  await app.picture('before')

  await map.reopen('AR Analysis')
  await app.press(app.control('Map').last())
  await expect(map.scale).toHaveText(scale!)
  await app.picture('after')
  await app.tap('Setting')
  await app.tap('Detect Style')
  await expect(app.control('Overlap Mode')).toBeChecked()
  await expect(app.control('Projection Mode')).not.toBeChecked()
})

// No phone is set up here, so the browser offers no camera. The tile falls back to a map that can
// still be used, down to creating a new one.
test('without a camera its tiles are maps, and say why', async ({ app, map }) => {
  await app.open()
  await agree(app)
  await map.open('AR Mapping')
  await app.says('This device has no camera')
  await expect(map.scale).toBeVisible()
  await app.tap('Scenery')
  await app.says('This device has no camera')
  await app.tap('Start')
  await app.tap('New Map')
  await expect(app.field()).toHaveValue('DefaultMap')
  await app.tap('Confirm')
  await app.says('Created Successfully')
})
