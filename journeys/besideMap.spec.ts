/*
 * Opens the settings on a tablet and follows their header as the screen is turned: beside the map
 * when it is wide, over the full width when it is upright.
 */
import { expect, test } from './fixtures/mapScreen'

test('a page beside the open map leaves a strip of it, which leads back @tablet', async ({ app, map }) => {
  await map.start()
  const { page } = app
  const header = page.getByRole('banner').last()
  const place = async () => {
    const { x, width } = (await header.boundingBox())!
    return [Math.round(x), Math.round(width)]
  }

  await app.tap('Setting')
  await expect.poll(place).toEqual([704, 484])
  await page.setViewportSize({ width: 800, height: 1280 })
  await expect.poll(place).toEqual([0, 800])
  await page.setViewportSize({ width: 1280, height: 800 })
  await expect.poll(place).toEqual([704, 484])

  // 300 lies left of 704, where the page begins, so the tap meets the map.
  await page.touchscreen.tap(300, 400)
  await expect(header).toContainText('Map View')
})
