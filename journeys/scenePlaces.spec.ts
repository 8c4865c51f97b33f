/*
 * A place is searched for by name in the open scene, and the camera has to fly to it. The test
 * can't ask the camera, so it waits until the picture stands still, taps the middle and reads the
 * attributes of what it hit.
 */
import { expect, test } from './fixtures/app'
import { agree } from './fixtures/home'
import { openScript } from './fixtures/openScript'
import type { ScenePage } from './pages/scene'

declare const scene: ScenePage

test('a place of the scene is found by its name and flown to', async ({ app }) => {
  const device = await openScript(app.context, 'scene.tsx')
  await device.evaluate(() => scene.make('Campus'))
  await device.close()
  await app.open()
  await agree(app)
  const { page } = app
  await app.tap('Scene View')
  await app.tap('Open Scene')
  await app.tap('Campus')

  await app.tap('Search')
  await app.field().fill('cedar')
  await app.field().press('Enter')
  await app.press(page.getByRole('listitem').and(app.inReach).filter({ hasText: 'Cedar' }))
  // When the flight is over, the tower stands in the middle.
  await expect(async () => {
    // Two equal screenshots half a second apart mean that the flight is over; toPass tries again
    // until that happens.
    const before = await page.screenshot()
    await page.waitForTimeout(500)
    expect(before.equals(await page.screenshot())).toBe(true)
  }).toPass()
  // The first tap must hit the tower, which hides the tools; the second, lower down, brings the
  // controls back.
  await page.touchscreen.tap(195, 400)
  await expect(app.control('Tools')).toHaveCount(0)
  await page.touchscreen.tap(195, 700)
  await app.tap('Attribute')
  await expect(page.getByText('Cedar')).toBeVisible()
})
