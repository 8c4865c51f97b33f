/*
 * Measures between the corners of a known square and compares the shown result with figures worked
 * out beforehand, first by touch and then by keyboard. Each tool is opened from the menu, fed with
 * points, and put away again, after which no result may remain. The touch test also closes the map
 * at the end to show that measuring changed nothing worth saving.
 */
import { expect, test } from './fixtures/looksMap'

test('lengths, areas and azimuths are measured, taken back and cleared, and leave no trace @both', async ({
  app,
  map,
}) => {
  // Picks the status that carries a unit or a bare zero, so other messages are mostly passed over.
  const result = () => app.page.getByRole('status').filter({ hasText: /[m㎡°]|^0$/ })
  const measure = async (kind: string) => {
    await app.tap('Tools')
    await app.tap(kind)
  }
  await map.make()

  await measure('Distance Measurement')
  // The first touch brings along what the next ones snap to.
  await map.touch()
  await app.page.waitForTimeout(350)
  // The first touch has set a point as well; left in place, it would make the first corner read
  // more than 0m.
  await app.press(map.tool('Clear'))
  await map.touchCorner('west', 'south')
  await expect(result()).toHaveText('0m')
  await map.touchCorner('east', 'south')
  // 0.01 degrees along the equator are about 1113.19 m. The side to the north adds some 1105.74 m,
  // since a degree of latitude is a little shorter there.
  await expect(result()).toHaveText(/^1113\.19\d{4}m$/)
  await map.touchCorner('east', 'north')
  await expect(result()).toHaveText(/^2218\.9\d{5}m$/)
  await app.picture('length')
  await app.press(map.tool('Undo'))
  await expect(result()).toHaveText(/^1113\.19\d{4}m$/)
  await app.press(map.tool('Redo'))
  await expect(result()).toHaveText(/^2218/)
  await app.press(map.tool('Clear'))
  await expect(result()).toHaveText('0m')
  await app.press(map.tool('Cancel'))
  await expect(result()).toHaveCount(0)

  await measure('Area Measurement')
  // The corners go round the square in order; 1113.19 m by 1105.74 m gives about 1230900 square
  // metres.
  await map.touchCorner('west', 'south')
  await map.touchCorner('east', 'south')
  await map.touchCorner('east', 'north')
  await map.touchCorner('west', 'north')
  await expect(result()).toHaveText(/^12309\d\d\.\d{6}㎡$/)
  // Also on the smallest phone a number stays in one line.
  const screen = app.page.viewportSize()!
  await app.page.setViewportSize({ width: 320, height: 568 })
  await expect.poll(async () => (await result().boundingBox())!.height).toBeLessThan(60)
  // The old size comes back before the corners are touched again.
  await app.page.setViewportSize(screen)
  await map.backKey()
  await expect(result()).toHaveCount(0)

  await measure('Azimuth Measurement')
  await map.touchCorner('west', 'south')
  await map.touchCorner('east', 'south')
  await expect(result()).toHaveText(`90°0'0.000000"`)
  // The first undo leaves one point and a full zero, the second leaves none and a bare one.
  for (const left of [`0°0'0.000000"`, '0°']) {
    // Two taps within a tenth of a second count as one.
    await app.page.waitForTimeout(150)
    await app.press(map.tool('Undo'))
    await expect(result()).toHaveText(left)
  }
  await app.press(map.tool('Cancel'))

  // Nothing to be saved: the map closes unasked.
  await map.back()
  await app.says('Closing')
})

test('a length is measured by keyboard alone, and Escape puts the tool away', async ({ app, map }) => {
  const said = (text: RegExp) => app.page.getByRole('status').filter({ hasText: text })
  const press = async (...keys: string[]) => {
    for (const key of keys) await app.page.keyboard.press(key)
  }
  await map.make()
  await app.tap('Tools')
  await app.control('Distance Measurement').press('Enter')
  await expect(map.tool('Undo')).toBeVisible()
  // Keys reach the map once it has the focus; until then they would go to the menu or the tool.
  await app.page.getByRole('application', { name: 'Map' }).focus()
  await press('Enter')
  await expect(said(/^0m$/)).toBeVisible()
  // Moves the cross away from the first point, so that the second Enter yields a length above
  // zero.
  await press(...Array(12).fill('ArrowRight'))
  await expect(said(/^-?\d+\.\d{6}, -?\d+\.\d{6}$/)).toBeVisible()
  await press('Enter')
  await expect(said(/^Tapped: /)).toBeVisible()
  // The first digit must not be zero, which rules out the 0m from before.
  await expect(said(/^[1-9][\d.]*m$/)).toBeVisible()
  await app.picture('cross')
  await press('Escape')
  await expect(said(/^[\d.]+m$/)).toHaveCount(0)
})
