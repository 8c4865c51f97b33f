/*
 * Plans routes in a small made-up town and follows them outdoors, through a door into a mall, and
 * in the camera picture. The places are pairs of longitude and latitude measured on the town's
 * plan, so distances and turns are known in advance. Each test starts the map, sets a start and a
 * destination, and lets the program analyse the route before any guiding begins. The device's
 * position is played by the browser context, which needs the permission for it.
 */
import { bringPlainPhone, stand } from './fixtures/phones'
import { expect, test } from './fixtures/townMap'

/**
 * On the ring road north of the old town, and in Amo Vai; on Tovela Vai, and in the mall beside its lift; in the fields,
 * 115 m from the next path, and far beyond the town.
 */
const [ring, amo, street, lift, field, beyond] = [
  [10.001, 50.0029],
  [10.0073, 49.9985],
  [10.0107, 50.0003],
  [10.0106404, 49.9996721],
  [10.0012, 49.9935],
  [10.005, 50.028],
] as const
/** Of the mall: its west door, and a shop on the ground floor. */
const [door, shop] = [
  [10.00994, 49.99972],
  [10.01082, 49.9998],
] as const

test('a way over roads is planned on the map, told, and kept for the next time', async ({ app, map }) => {
  await map.start()
  await map.planRoute(ring, amo)
  await app.tap('Route Analyst')
  await app.tap('Road Details')
  // Measured on the plan of the town: 491 m, 128 m and 224 m. A layout unit is 3 m here.
  await expect(app.page.getByText(/^Distance:8[34]\d(\.\d+)?m$/)).toBeVisible()
  const roads = app.page.getByRole('list', { name: 'Road Details' }).getByRole('listitem')
  // The list must hold exactly these entries in this order. The lengths allow for a tap that
  // misses its place by a few metres, so the first stretch may read from 480 to 499 m.
  await expect(roads).toHaveText([
    'Starting from the initial point',
    /^Going straight 4[89]\d\.\d\dm and then turn left$/,
    /^Going straight 12\d\.\d\dm and then turn right$/,
    /^Going straight 2[23]\d\.\d\dm$/,
    'Arriving at the destination',
  ])
  await app.picture('turns')
  await app.press(app.control('Page back'))
  await app.tap('Network')
  // Confirming what stands there must not take the building out of the next ways.
  await expect(app.control('Mola Centro')).toBeChecked()
  await app.picture('data')

  await map.reopen('Navigation')
  await app.tap('Navigate')
  // Matches the beginnings of the coordinates, since a tap seldom hits a place to the last digit:
  // 50.0029 is found by 50.002 and whatever follows.
  const kept = app.page.getByRole('button', { name: /^Start Point\(10\.001\d*,50\.002\d*\)---Destination/ })
  // The entry brings back both points, so the route can be analysed without setting them again.
  await app.press(kept)
  await app.tap('Route Analyst')
  await expect(app.page.getByText(/^Distance:8[34]\d/)).toBeVisible()
  await expect(app.control('Zoom in')).toBeInViewport()
  // The same way again is nothing new.
  await app.press(app.control('Page back'))
  await app.tap('Navigate')
  // The same route was analysed twice by now, yet it is listed once.
  await expect(kept).toHaveCount(1)
  await app.tap('Clear History')
  await expect(kept).toHaveCount(0)
})

test('a crew is led over the roads to the right door, and inside until it has had enough', async ({
  app,
  map,
}) => {
  // Hides the imported function of the same name within this test. It takes the longitude first,
  // like the places above.
  const stand = (longitude: number, latitude: number) =>
    app.context.setGeolocation({ longitude, latitude, accuracy: 5 })
  await app.context.grantPermissions(['geolocation'])
  // The crew stands at the start before the map opens, so guiding begins on the planned route.
  await stand(...amo)
  await map.start()
  await map.planRoute(amo, shop)
  await app.tap('Route Analyst')
  await app.tap('Start Navigation')
  await expect(app.page.getByText('Turn right · Solan Vai', { exact: true })).toBeVisible()
  await expect(app.control('Navigate')).not.toBeInViewport()

  let north = door[1]
  const hasArrived = async () => {
    // Each poll reports a new position about 1.1 m further north, beginning at the west door,
    // until the program offers to switch.
    north += 0.00001
    await stand(door[0], north)
    return app.page.getByText('switch to indoor?').isVisible()
  }
  // Asked every 300 milliseconds, which leaves the program time to take in each position.
  await expect.poll(hasArrived, { intervals: [300] }).toBe(true)
  await app.tap('Yes')
  // The device stands at the door: whoever walked so far goes on walking.
  await expect(app.page.getByText(/^Distance: [78]0.m$/)).toBeVisible()
  await map.backKey()
  await expect(app.control('Stop')).toHaveCount(0)
  await expect(app.control('Navigate')).toBeInViewport()
  await app.tap('Navigate')
  await expect(app.control('Select Destination')).toBeVisible()
})

test('a route leads into the mall, to the floor that was chosen', async ({ app, map }) => {
  await map.start()
  await map.lookAtMall()
  await expect(app.control('F1')).toBeChecked()
  await app.tap('Navigate')
  await app.tap('Select Start')
  await map.tapAt(street)
  await app.tap('Set As Start')
  await app.tap('Select Destination')
  // The floor is chosen before the tap, because the lift stands at the same coordinates on each
  // floor and the tap alone can't tell them apart.
  await app.tap('F2')
  await map.tapAt(lift)
  await app.picture('upper floor')
  await app.tap('Set As Destination')
  await app.tap('Route Analyst')
  await app.tap('Simulated Navigation')
  await app.picture('guided')
  await expect(app.page.getByText('switch to indoor?')).toBeVisible()
  await app.tap('Yes')
  // Guiding starts inside on the ground floor; the later check for F2 waits until the simulated
  // walk has gone up.
  await expect(app.control('F1')).toBeChecked()
  await app.picture('inside')
  await expect(app.control('F2')).toBeChecked()
  await app.says('Arriving at the destination')
  await app.tap('Navigate')
  await expect(app.control('Select Start')).toBeVisible()
})

test('whoever is led in the camera picture says where they stand, and finds the route again', async ({
  app,
  map,
}) => {
  // The phone's abilities are set up before the page starts, so the program meets them from the
  // beginning.
  await bringPlainPhone(app.context)
  await app.context.grantPermissions(['geolocation'])
  await app.context.setGeolocation({ longitude: shop[0], latitude: shop[1], accuracy: 5 })
  await map.start()
  await map.lookAtMall()
  await map.planRoute(shop, lift)
  await app.tap('Route Analyst')
  await expect(app.control('AR Navi')).toBeVisible()
  // The phone has to be held in a known position before the camera view opens.
  await stand(app.page, { down: 30 })
  await app.tap('AR Navi')
  await expect(app.control('F1')).toBeChecked()
  await app.tap('Map select point')
  await app.tap('Confirm')
  await app.tap('Sure')
  await expect(app.page.getByText('Exact on flat ground only')).toBeVisible()
  await app.picture('in the camera')
  // Leaves the camera but not the route: the simulation can start without planning again.
  await map.backKey()
  await app.tap('Simulated Navigation')
  await expect(app.control('Stop')).toBeVisible()
})

test('where no road leads, that is said and everything stays as it was', async ({ app, map }) => {
  await map.start()
  await map.planRoute(ring, field)
  await app.tap('Route Analyst')
  // The field is 115 m from the nearest path, so the point is refused although the road data cover
  // it.
  await app.says('too far from any road')
  await app.press(app.page.getByRole('button', { name: /^Destination/ }).and(app.inReach))
  // The next place lies almost 3 km north of the start and would be off the screen at the former
  // scale.
  await map.zoomOut()
  await map.tapAt(beyond)
  await app.tap('Set As Destination')
  await app.tap('Route Analyst')
  // A different message from before: here the data don't reach the point at all.
  await app.says('No road data on this device covers both points')
  // A failed analysis must not leave its progress display behind, and planning has to be possible
  // again afterwards.
  await expect(app.page.getByRole('progressbar')).toHaveCount(0)
  await app.tap('Back')
  await app.tap('Navigate')
  await expect(app.control('Select Destination')).toBeVisible()
})
