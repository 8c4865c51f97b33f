/*
 * Adds base maps from OGC services through the app's own form and judges the result by the colour
 * that the map has near its middle. One test draws objects of a WFS, after an unlisted server and
 * a lost connection have been reported; the other takes a WMTS layer and opens it again with its
 * requests cut off. The service that QUORVI_MAPS names has to be running for both.
 */
import type { App } from './fixtures/app'
import { colorsAt } from './fixtures/colorsAt'
import { agree, back } from './fixtures/home'
import { expect, test } from './fixtures/mapScreen'
import { mapColors, startMapServer } from './fixtures/mapServer'

/** The colour that the middle of the map has. */
async function middle(app: App): Promise<string> {
  const { width, height } = app.page.viewportSize()!
  // Samples one point, 30 pixels right of the exact centre and 30 below it. The colour comes back
  // as numbers with spaces between them, which callers split or compare as a whole.
  const [color] = await colorsAt(app.page, [{ x: width / 2 + 30, y: height / 2 + 30 }])
  return color!
}

test('objects of a service are drawn as what they are; who can add an unknown server is said', async ({
  app,
  map,
}) => {
  // Started by the test itself, so its address is not among the servers that the host knows.
  const unlisted = await startMapServer()
  await app.open()
  await agree(app)
  await app.tap('Profile')
  await app.tap('Base Map')
  await app.tap('Service Address')
  await app.field('Map Name').fill('Land')
  const address = app.field('Please enter the Service Address')
  await address.fill(`${unlisted.address}/wfs`)
  await app.tap('OGC')
  await app.tap('Confirm')
  await app.says("Whoever runs Quorvi's host can add its address to SERVERS there")
  unlisted.stop()
  await address.fill(`${process.env.QUORVI_MAPS}/wfs`)
  await app.offline()
  await app.tap('Confirm')
  await app.says('No Internet connection')
  await app.offline(false)
  // The form has kept its input through both failures, so confirming again is enough.
  await app.tap('Confirm')
  await app.tap('town:wells')
  await app.tap('Save')
  await app.tap('Land')
  // Asks only for clearly more blue than red, by over 10 steps, and not for an exact shade. A grey
  // or white ground has equal parts and doesn't pass.
  const isBlue = async () => {
    const [red = 0, , blue = 0] = (await middle(app)).split(' ').map(Number)
    return blue - red > 10
  }
  await expect.poll(isBlue).toBe(true)
  await app.picture('objects')
  await map.back()
})

test('a map of a service that the user names is kept, and opens without its server @both', async ({
  app,
  map,
}) => {
  await app.open()
  await agree(app)
  await app.tap('Profile')
  await app.tap('Base Map')
  await app.settled()
  await app.picture('base maps')
  await app.tap('Service Address')
  await app.field('Map Name').fill('Town')
  await app.field('Please enter the Service Address').fill(`${process.env.QUORVI_MAPS}/wmts`)
  await app.tap('OGC')
  await expect(app.control('WMTS')).toBeChecked()
  await app.tap('Confirm')
  await app.tap('parks')
  await app.settled()
  await app.picture('service')
  // A number of this service means nothing in another one.
  await app.tap('WMS')
  await expect(app.control('parks')).toHaveCount(0)
  await app.tap('WMTS')
  await app.tap('Confirm')
  await app.tap('parks')
  await app.tap('Save')

  await app.tap('Town')
  await expect.poll(() => middle(app)).toBe(mapColors.parks.join(' '))
  await app.settled()
  await app.picture('town')
  await map.back()

  // From here on, requests with /town/ in their address fail, so the colour after the restart has
  // to come from what was kept on the device.
  await app.context.route(/\/town\//, (route) => route.abort())
  await app.restart()
  await app.tap('Profile')
  await app.tap('Base Map')
  await app.tap('Town')
  await expect.poll(() => middle(app)).toBe(mapColors.parks.join(' '))
  await map.back()
  await app.tap('Menu: Town')
  await app.tap('Delete Data')
  await expect(app.control('Town')).toHaveCount(0)
  await back(app)
})
