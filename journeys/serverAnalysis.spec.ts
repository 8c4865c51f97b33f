/*
 * An analysis is set up in the app, computed by a GIS server and brought back as a layer. The
 * journey takes the wrong turns first: no connection, a bad address, a wrong password, bounds that
 * cross and a radius the server refuses. Each is answered by a message, and what was filled in
 * correctly is kept for the next attempt.
 */
import { colorsAt } from './fixtures/colorsAt'
import { row } from './fixtures/form'
import { gisColor, gisPassword } from './fixtures/gisServer'
import { expect, test } from './fixtures/mapScreen'

test('a GIS server analyses data of its own, and the result is a layer of the map @both', async ({
  app,
  map,
}) => {
  // The address comes from the environment, so the server has to be running before this test
  // starts.
  const address = process.env.QUORVI_GIS!
  await map.start({ tile: 'Data Processing', module: 'MAP_ANALYST' })
  await app.tap('Analysis')
  await app.tap('Online Analysis')
  await app.settled()
  await app.picture('analyses')
  await app.tap('Density Analysis')
  await app.tapTooSoon('Analyze')
  await app.says('Please connect to Tolvik')

  await app.tap('Tolvik URL')
  await app.field('Please enter server address').fill('our server')
  await app.tap('Login')
  await app.says('Please enter a valid server address')
  await app.field('Please enter server address').fill(address)
  await app.field('Please enter user name').fill('ann')
  await app.field('Please enter your password').fill('wrong')
  await app.settled()
  await app.picture('login')
  await app.tap('Login')
  await app.says('Failed to connect Tolvik')
  // Leaves the login after the failure. The analysis must still count as not connected, while the
  // address typed before is found again in its field.
  await app.page.evaluate(() => history.back())
  await app.tapTooSoon('Analyze')
  await app.says('Please connect to Tolvik')
  await app.tap('Tolvik URL')
  await expect(app.field('Please enter server address')).toHaveValue(address)
  await app.field('Please enter your password').fill(gisPassword)
  await app.tap('Login')

  await expect(app.control('Source Dataset')).toContainText('Trees')
  await app.press(row(app, 'Analysis Parameters', 'Weight Field'))
  await expect(app.page.getByRole('switch')).toHaveCount(2)
  await app.press(app.page.getByRole('switch', { name: 'age' }))
  await app.settled()
  await app.picture('fields')
  await app.tap('Done')
  await app.press(row(app, 'Analysis Parameters', 'Analysis Bounds'))
  // Right is 9 and Left is 10, so the bounds would have a negative width. The message names Right,
  // and changing that one to 11 is enough.
  for (const [side, value] of Object.entries({ Left: '10', Down: '50', Right: '9', Up: '51.5' }))
    await app.field(side).fill(value)
  await app.tap('Done')
  await app.says('Please enter Right')
  await app.field('Right').fill('11')
  await app.settled()
  await app.picture('bounds')
  await app.tap('Done')
  await expect(row(app, 'Analysis Parameters', 'Analysis Bounds')).toContainText('10, 50, 11, 51.5')
  await app.settled()
  await app.picture('density')

  await app.field('Radius (m)').fill('13')
  // Three runs follow: 13 is refused by a message, 15 is started and cancelled, and 200 runs to
  // its end. The last also shows that a cancelled run doesn't block the next.
  await app.tap('Analyze')
  await app.says('The radius brings bad luck')
  await app.field('Radius (m)').fill('15')
  await app.tap('Analyze')
  await app.tap('Cancel')
  await app.field('Radius (m)').fill('200')
  await app.tap('Analyze')
  await app.says('Being analyzed 33%')
  await app.says('Analysis successfully')
  await map.hasTool('Process')
  const middle = async () => {
    const { width, height } = app.page.viewportSize()!
    // One place is asked for, so the first colour is the pixel in the middle. It is polled because
    // the layer may be drawn later than the message appears.
    return (await colorsAt(app.page, [{ x: width / 2, y: height / 2 }]))[0]
  }
  await expect.poll(middle).toBe(gisColor.join(' '))
  await app.picture('result')
})
