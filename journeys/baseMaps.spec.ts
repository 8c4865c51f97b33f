import { colorsAt } from './fixtures/colorsAt'
import { agree, back } from './fixtures/home'
import { expect, test } from './fixtures/mapScreen'
import { mapColors } from './fixtures/mapServer'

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

  const middle = async () => {
    const { width, height } = app.page.viewportSize()!
    return (await colorsAt(app.page, [{ x: width / 2 + 30, y: height / 2 + 30 }]))[0]
  }
  await app.tap('Town')
  await expect.poll(middle).toBe(mapColors.parks.join(' '))
  await app.settled()
  await app.picture('town')
  await map.back()

  await app.context.route(/\/town\//, (route) => route.abort())
  await app.restart()
  await app.tap('Profile')
  await app.tap('Base Map')
  await app.tap('Town')
  await expect.poll(middle).toBe(mapColors.parks.join(' '))
  await map.back()
  await app.tap('Menu: Town')
  await app.tap('Delete Data')
  await expect(app.control('Town')).toHaveCount(0)
  await back(app)
})
