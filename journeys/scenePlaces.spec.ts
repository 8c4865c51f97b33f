import { expect, test } from './fixtures/app'
import { colorsAt } from './fixtures/colorsAt'
import { agree } from './fixtures/home'
import { openScript } from './fixtures/openScript'
import type { ScenePage } from './pages/scene'
import type { Fingers } from './pages/sceneTouch'

declare const scene: ScenePage
declare const fingers: Fingers

test('a place of the scene is flown to, and two are joined by a path over the roads', async ({ app }) => {
  const device = await openScript(app.context, 'sceneTouch.ts')
  await device.evaluate(async () => {
    await scene.make('Campus')
    await fingers.addRoad()
  })
  await device.close()
  await app.open()
  await agree(app)
  const { page } = app
  const found = (name: string) => page.getByRole('listitem').and(app.inReach).filter({ hasText: name })
  /** When a flight is over. */
  const arrived = () =>
    expect(async () => {
      const before = await page.screenshot()
      await page.waitForTimeout(500)
      expect(before.equals(await page.screenshot())).toBe(true)
    }).toPass()
  await app.tap('Scene View')
  await app.tap('Open Scene')
  await app.tap('Campus')

  await app.tap('Search')
  await app.field().fill('cedar')
  await app.field().press('Enter')
  await app.press(found('Cedar'))
  // The tower stands in the middle then.
  const [x, y] = [195, 400]
  await arrived()
  await page.touchscreen.tap(x, y)
  await expect(app.control('Tools')).toHaveCount(0)
  await page.touchscreen.tap(x, 700)
  await app.tap('Attribute')
  await expect(page.getByText('Cedar')).toBeVisible()
  await app.tap('Scene')

  await app.tap('Tools')
  await app.tap('Path Analysis')
  await app.field('Choose starting point').fill('ash')
  await app.press(found('Ash'))
  await app.field('Choose destination').fill('cedar')
  await app.press(found('Cedar'))
  await expect(app.control('Tools')).toBeVisible()
  await arrived()
  const column = Array.from({ length: 300 }, (_, n) => ({ x, y: 250 + n }))
  expect(await colorsAt(page, column)).toContain('30 111 255')
})
