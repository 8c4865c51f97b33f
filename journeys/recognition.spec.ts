/*
 * Puts still pictures before a simulated camera and checks what the application makes of them:
 * objects found, counted and saved on the map, photos classified, poses that steer the map, and
 * models that are the user's own or fail to load. `beforeEach` prepares the context, `map.make`
 * then opens the screen, and `holdBeforeCamera` changes the picture while it runs. Tests that
 * never call it work with the picture the camera starts with. Saved objects are read back from the
 * datasource named in `marks`.
 */
import { bringModel } from './fixtures/bringModel'
import { expect, test } from './fixtures/land'
import { holdBeforeCamera, testCamera } from './fixtures/testCamera'

const marks = 'Label/Label_Customer#.pqb'

// Scripts and permissions go to the context before a test opens the application, because an init
// script only reaches pages that load after it was added.
test.beforeEach(async ({ context }) => {
  await context.addInitScript(testCamera)
  await context.grantPermissions(['geolocation', 'camera'])
  await context.setGeolocation({ longitude: 0.005, latitude: 0.002, accuracy: 4 })
})

test('a thing that is tapped in the camera picture stands on the map where it is, with its photo', async ({
  app,
  map,
  context,
  viewport,
}) => {
  // Added before `map.make`, so that the direction is known from the moment the screen opens.
  await context.addInitScript(looksEast)
  await map.make('AR Analysis', 'MAP_AR_ANALYSIS', viewport!)
  await holdBeforeCamera(app.page, 'street.jpg')
  const car = app.page.getByRole('button', { name: /^Car \d/ })
  await expect(car).toBeVisible()
  await app.picture('found')
  await app.tap('AR Analyze')
  await app.tap('Target Collect')
  await app.tap('Choose Classify Model')
  await expect(app.control('Select Model')).toBeVisible()
  await app.settled()
  // Closes the page in front, not the tool below it.
  await map.backKey()
  await expect(app.control('Choose Classify Model')).toBeVisible()
  await app.press(car)
  await app.says('Car:Saved Successfully')
  // The map comes near it.
  await expect(app.control('Car')).toBeInViewport()
  // One or two digits, so `20 m` passes and `500 m` does not: the map has to be close to the
  // object.
  await expect(map.scale).toHaveText(/^\d\d? m$/)
  await app.settled()
  await app.picture('near')
  await app.restart()
  await map.open('AR Analysis')
  await app.press(app.page.getByRole('button', { name: 'Map', exact: true }))
  await expect(app.control('Car')).toBeVisible()
  const [{ geometry }] = await map.stored(marks, 'Default_Tagging')
  const [east, north] = (geometry as { coordinates: number[] }).coordinates
  // The car stands so many degrees before the phone, and a little to the left.
  expect(east! - 0.005).toBeCloseTo(0.000025, 5)
  // The lens looks east, so left is north and the difference is positive. Near the equator the
  // 0.000025 degrees above are about 2.8 m, and five digits allow about 0.6 m either way.
  expect(north! - 0.002).toBeGreaterThan(0)
})

/** The phone has a compass, and its lens looks east and a little down. */
function looksEast(): void {
  // Before it opens, the page is blank and has no sensors.
  if (!isSecureContext) return
  // Alpha counts against the clock from north, so 270 means east. Beta would be 90 for an upright
  // phone; at 80 the lens points 10 degrees below the horizon.
  const held = { alpha: 270, beta: 80, gamma: 0, absolute: true }
  // Repeated every 50 ms, because a listener that is added later would miss a single event.
  setInterval(() => dispatchEvent(new DeviceOrientationEvent('deviceorientationabsolute', held)), 50)
}

test('only what is chosen in the settings is found and counted', async ({ app, map, viewport }) => {
  await map.make('AR Collection', 'MAP_AR', viewport!)
  await holdBeforeCamera(app.page, 'street.jpg')
  const thing = (name: RegExp) => app.page.getByRole('button', { name }).and(app.inReach)
  await expect(thing(/^Person \d/)).toBeVisible()
  await app.tap('Setting')
  await app.tap('Detect Types')
  await expect(app.control('Person')).toBeChecked()
  await app.picture('types')
  await app.tap('Person')
  await expect(app.control('Person')).not.toBeChecked()
  await app.tap('Back')
  await app.tap('Detect Style')
  await app.tap('Count Track ')
  await expect(app.control('Count Track ')).toBeChecked()
  await app.picture('style')
  await app.tap('Back')
  await app.tap('Map')
  // Waiting for the car first shows that detection is running again. Without it, the count of zero
  // persons below could pass merely because nothing had been found yet.
  await expect(thing(/^Car \d/)).toBeVisible()
  await expect(app.page.getByText('Car: 1')).toBeVisible()
  await expect(thing(/^Person \d/)).toHaveCount(0)
  await app.picture('counted')
})

test('a photographed object gets one of three names, twice, and both photos stay', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('AR Analysis', 'MAP_AR_ANALYSIS', viewport!)
  await app.tap('AR Analyze')
  await app.picture('tools')
  await app.tap('Target Classify')
  // A sky over a meadow.
  await app.tap('Take photo')
  // A photo without a result must leave the camera usable, as the rounds below start from the same
  // button.
  await app.says('Nothing was recognised')
  await holdBeforeCamera(app.page, 'poses/rest.jpg')
  for (const remark of ['At the gate', 'At the pump']) {
    await expect(app.control('Take photo')).toBeEnabled()
    await app.settled()
    await app.picture('preview')
    await app.tap('Take photo')
    await expect(app.control('Person')).toBeChecked()
    await expect(app.page.getByRole('radio').and(app.inReach)).toHaveCount(3)
    await app.settled()
    await app.picture('suggestions')
    await app.tap('Save')
    await app.says('Person:Saved Successfully')
    // Both remarks have 11 characters, so both objects are called `Guard 11` and only the remarks
    // tell them apart in the table.
    await app.field('Object Name:').fill(`Guard ${remark.length}`)
    await app.field('Remarks:').fill(remark)
    await app.picture('edit')
    await app.tap('Save')
    await app.says('Saved Successfully')
    await app.tap('Back')
    // Leads back to the camera for the next round. What was saved stays, as the table and the two
    // files at the end show.
    await app.tap('Delete')
  }
  await app.tap('Back')
  await app.press(app.page.getByRole('button', { name: 'Map', exact: true }))
  await app.tap('Attribute')
  await expect(app.page.getByText('At the gate')).toBeVisible()
  await expect(app.page.getByText('At the pump')).toBeVisible()
  await app.picture('table')
  const photos = await app.files.list('Quorvi/User/Customer/Data/Media')
  // Other files in the folder are left out of the count. If there is no folder at all, `photos` is
  // undefined and the check fails.
  expect(photos?.filter((name) => name.endsWith('.jpg'))).toHaveLength(2)
})

test('arms steer the map, five lines tell how', async ({ app, map, viewport }) => {
  await map.make('AR Analysis', 'MAP_AR_ANALYSIS', viewport!)
  await holdBeforeCamera(app.page, 'poses/up.jpg')
  const person = app.page.getByRole('button', { name: /^Person \d/ })
  await expect(person).toBeVisible()
  // Hands reach up to the edge of the picture; the name is still read below the header.
  const header = (await app.page.getByRole('banner').and(app.inReach).boundingBox())!
  // The top of the name may lie one pixel above the lower edge of the header, which leaves room
  // for rounding.
  expect((await person.boundingBox())!.y).toBeGreaterThanOrEqual(header.y + header.height - 1)
  await app.tap('AR Analyze')
  await app.tap('Pose Estimation')
  await app.tap('Association Map')
  const lines = app.page.getByRole('log')
  for (const [pose, line] of [
    ['up', 'Pose Pan:Up->'],
    ['left', 'Pose Pan:Left->'],
    ['magnify', 'Pose Pan:Magnify->'],
  ] as const) {
    // The picture changes only after the line for the pose before has appeared, so each pose is
    // seen for long enough to be recognised.
    await holdBeforeCamera(app.page, `poses/${pose}.jpg`)
    await expect(lines).toContainText(line)
  }
  await app.picture('steered')
  await app.tap('Pose Look')
  await app.settled()
  await app.picture('modes')
  await app.tap('Pose Zoom')
  // No new picture is needed: the arms for Magnify are still before the camera, and the line has
  // to name the new mode.
  await expect(lines).toContainText('Pose Zoom:Magnify->')
  await app.tap('Pose Look')
  await app.tap('Association Cancel')
  await app.settled()
  await app.picture('alone')
  await app.tap('Back')
  await expect(app.control('AR Analyze')).toBeVisible()
  await app.press(app.page.getByRole('button', { name: 'Map', exact: true }))
  await expect(map.scale).toBeVisible()
  // The gestures have to leave a lasting trace: the scale must no longer read 500 m once the map
  // is back in front.
  await expect(map.scale).not.toHaveText('500 m')
})

test('a vehicle that stands in the frame for 5 seconds is photographed once', async ({
  app,
  map,
  viewport,
}) => {
  await map.make('AR Analysis', 'MAP_AR_ANALYSIS', viewport!)
  await app.tap('AR Analyze')
  await app.tap('Violation Collect')
  await holdBeforeCamera(app.page, 'street.jpg')
  await app.picture('watching')
  await app.says('Collect Success')
  await app.picture('caught')
  // The vehicle stays before the camera after it was caught, so a single record shows that it is
  // not collected again.
  expect(await map.stored(marks, 'Default_Tagging')).toHaveLength(1)
})

test("a model of the user's own tells what a photo shows, also after a restart", async ({
  app,
  context,
  map,
  viewport,
}) => {
  // The model has to be in the context before the application opens and lists its models.
  await bringModel(context, 'colours')
  await map.make('AR Analysis', 'MAP_AR_ANALYSIS', viewport!)
  await app.tap('AR Analyze')
  await app.tap('Target Classify')
  await app.tap('Choose Classify Model')
  await expect(app.control('Using')).toBeVisible()
  await app.tap('Select Model')
  await app.press(app.page.getByText('colours').and(app.inReach))
  await app.says('Change Success')
  await expect(app.page.getByText('Using: colours')).toBeVisible()
  await app.settled()
  await app.picture('models')
  await app.tap('Back')
  await app.tap('Take photo')
  // `green` is a class of the user's model, so seeing it checked proves that this model was used
  // and not the one set before.
  await expect(app.control('green')).toBeChecked()
  await map.reopen('AR Analysis')
  await app.tap('AR Analyze')
  await app.tap('Target Classify')
  await app.tap('Take photo')
  // No model is chosen after the reopening, so the choice made before must have been kept.
  await expect(app.control('green')).toBeChecked()
})

test('a model that has not arrived says so, and the next try finds it', async ({
  app,
  map,
  context,
  viewport,
}) => {
  // Set before `map.make`, or the model could arrive before the route is there to stop it.
  await context.route('**/*.tflite', (route) => route.abort())
  await map.make('AR Analysis', 'MAP_AR_ANALYSIS', viewport!)
  await expect(app.page.getByRole('alert')).toContainText("can't be loaded")
  // Lifted before `Try again` is tapped, otherwise the second request would fail like the first.
  await context.unroute('**/*.tflite')
  await holdBeforeCamera(app.page, 'street.jpg')
  await app.tap('Try again')
  await expect(app.page.getByRole('button', { name: /^Car \d/ })).toBeVisible()
})
