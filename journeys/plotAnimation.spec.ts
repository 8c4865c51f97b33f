/*
 * Builds an animation of two steps for one arrow, shortens the second step, saves the plan under a
 * name and plays it after a reopening. What happens on the map is judged by the colour of a single
 * point under the arrow: `isRed` reads it and `becomes` waits for it. Several calls of `becomes`
 * in a row therefore check the order in which the arrow goes and comes.
 */
import { colorsAt } from './fixtures/colorsAt'
import { expect, test } from './fixtures/mapScreen'
import { openScript } from './fixtures/openScript'
import type { Drill } from './pages/drill'

/**
 * Has a value only in the page that `openScript` opens, so only callbacks of `page.evaluate` may
 * use it.
 */
declare const drill: Drill

test('a fire chief sets an arrow moving, saves the plan, and plays it after a reload @both', async ({
  app,
  map,
  viewport,
}) => {
  const page = await openScript(app.context, 'drill.ts')
  await page.evaluate(() => drill.make())
  await page.close()
  await app.open()
  await map.open('Plotting')
  // The arrow covers this place.
  const [right, down] = [-20, -10]
  const place = { x: viewport!.width / 2 + right, y: viewport!.height / 2 + down }
  const isRed = async () => (await colorsAt(app.page, [place]))[0] === '198 40 40'
  // Playwright's own pauses between polls grow to a second, in which a short phase of the blinking
  // could pass unseen. Looking every 50 ms makes that far less likely.
  const becomes = (red: boolean) => expect.poll(isRed, { intervals: [50] }).toBe(red)
  await becomes(true)

  await app.tap('Play')
  await map.hasTool('Save Animation')
  await map.touch(right, down)
  await app.tap('Continue Create')
  await app.says('Please select at least one item')
  await app.tap('Show')
  await app.tap('Continue Create')
  await expect(app.page.getByRole('radio', { name: 'Show', exact: true })).toHaveAccessibleDescription('1')
  await app.tap('Blink')
  await app.tap('Continue Create')
  await expect(app.page.getByRole('radio', { name: 'Blink', exact: true })).toHaveAccessibleDescription('1')
  // Both are made already.
  await app.tap('Save')
  await map.hasTool('Save Animation')
  await becomes(true)
  await app.tap('Animation Edit')
  const nodes = app.page.getByRole('listitem')
  await expect(nodes).toContainText([/Show\s*0:00 – 0:05/, /Blink\s*0:05 – 0:10/])
  await app.press(app.page.getByRole('button', { name: /^Edit: .*Blink$/ }))
  await app.field('Duration Time').fill('4')
  await app.tap('Confirm')
  await app.says('Saved Successfully')
  // Show keeps its five seconds and Blink now has four, so the plan ends at 0:09, the total that
  // the player shows later.
  await expect(nodes).toContainText([/Show\s*0:00 – 0:05/, /Blink\s*0:05 – 0:09/])
  await app.tap('Save Animation')
  await app.field().fill('drill')
  await app.tap('Confirm')
  await app.says('Saved Successfully')

  await map.reopen('Plotting')
  await app.tap('Play')
  await map.hasTool('Save Animation')
  // Nothing is there to start before one of the saved plans is chosen.
  await app.tap('Play')
  await app.tap('Start')
  await app.tap('drill')
  await app.tap('Start')
  // Each wait begins where the one before ended, so their order matters: the arrow first vanishes,
  // then comes back with Show, and the changes after that belong to Blink.
  await becomes(false)
  await expect(app.page.getByText(/^0:04 \/ 0:09$/)).toBeVisible()
  await becomes(true)
  // It blinks.
  await becomes(false)
  await becomes(true)
  await becomes(false)
  await app.tap('Reset')
  // The last wait saw the arrow gone, so its return shows that Reset restores the map.
  await becomes(true)

  // Nobody has to wait between the pages that ask for colours.
  await app.tap('Animation Edit')
  await app.press(app.page.getByRole('button', { name: /^Edit: .*Blink$/ }))
  await app.tap('Blink Replace')
  for (const color of ['Blink Start Color', 'Blink Replace Color']) {
    await app.press(app.page.getByRole('button', { name: color }))
    await app.tap('Done')
  }
  await app.tap('Confirm')
  await app.says('Saved Successfully')
  await expect(app.page.getByRole('listitem').and(app.inReach)).toHaveCount(2)
})
