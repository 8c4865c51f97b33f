/*
 * Drives the search for places by kind, by typed word and by voice, then checks the layout of the
 * results on a tablet, and last builds a route whose ends come from results. What the page must
 * find when it opens, such as the script for the voice or the geolocation, is set before
 * `map.start`. The first test goes offline for the searching and online again before it reopens
 * the application, to see what the history kept.
 */
import type { Page } from '@playwright/test'
import { hearTitle, say } from './fixtures/hearTitle'
import { expect, test } from './fixtures/mapScreen'
import { test as town } from './fixtures/townMap'

test('places are found by kind, word and voice in the device’s own data, and remembered', async ({
  app,
  map,
}) => {
  await app.context.addInitScript(hearTitle)
  await map.start({ make: 'makeTown' })
  const { page } = app
  const rowsOn = (shown: Page) => shown.getByRole('listitem').and(app.inReach)
  const rows = rowsOn(page)

  await app.tap('Search')
  await expect(app.control('Subway')).toBeVisible()
  // Nothing has been found yet, so there is no history to clear.
  await expect(app.control('Clear history')).toHaveCount(0)
  await app.offline()
  await app.tap('Food')
  await expect(rows).toHaveCount(12)
  // The parts of a row are joined without spaces: the name `Café 1`, the distance `716m`, the
  // address `Harbour Road 1`.
  await expect(rows.first()).toHaveText('Café 1716mHarbour Road 1')
  await expect(rows.nth(1)).toContainText('1.43km')
  await app.settled()
  await page.touchscreen.tap(195, 300)
  await app.tap('Show more results')

  await app.press(rows.first())
  await expect(page.getByRole('heading', { name: 'Café 1' })).toBeVisible()
  await expect(page.getByText('Harbour Road 1', { exact: true })).toBeVisible()
  await expect(app.control('Go here')).toHaveCount(0)
  await app.tap('Back')
  await expect(rows).toHaveCount(12)
  // The callout on the map leads there as well.
  await app.tap('Café 1')
  await app.tap('Search around')
  await app.tap('Bank')
  await expect(rows).toHaveText(['Town Bank1.23kmNorth Lane 1'])
  await app.tap('Close')

  await app.tap('Voice input')
  await expect(page.getByRole('button', { name: 'Voice input', pressed: true })).toBeVisible()
  await page.evaluate(say, 'search restaurant')
  await expect(rows).toHaveCount(12)
  await expect(page.getByRole('dialog', { name: 'Voice input' })).toBeHidden()

  await app.offline(false)
  await map.reopen()
  // `page` was read before the reopening, so the rows are looked up anew on what `app.page` is
  // now. Café 1 was opened twice, from the list and from its callout, yet the history has it once,
  // and without a distance.
  const kept = rowsOn(app.page)
  await app.tap('Search')
  await expect(kept).toHaveText(['Café 1Harbour Road 1'])
  await app.tap('Clear history')
  await expect(kept).toHaveCount(0)
  // The letter case differs from that of `Main Street`, which has to be found all the same.
  await app.field().fill('MAIN street')
  await app.field().press('Enter')
  await app.press(kept.filter({ hasText: 'Main Street' }))
  await expect(app.page.getByRole('heading', { name: 'Main Street' })).toBeVisible()
  await app.tap('Close')
  await expect(app.control('Undo')).toBeInViewport()
})

test('the last place that was found lies above the bar of a tablet @tablet', async ({ app, map }) => {
  await map.start({ make: 'makeTown' })
  const device = await app.context.newCDPSession(app.page)
  await device.send('Emulation.setSafeAreaInsetsOverride', { insets: { bottom: 34 } })
  await app.page.setViewportSize({ width: 1180, height: 620 })
  await app.tap('Search')
  await app.tap('Food')
  const last = app.page.getByRole('listitem').and(app.inReach).nth(11)
  await last.scrollIntoViewIfNeeded()
  await app.settled()
  const { y, height } = (await last.boundingBox())!
  // The screen is 620 high and the inset takes the lowest 34, so the twelfth row has to end at 586
  // or above.
  expect(y + height).toBeLessThanOrEqual(620 - 34)
})

town('a place that was found is gone to, and another one becomes the start', async ({ app, map }) => {
  await app.context.grantPermissions(['geolocation'])
  await app.context.setGeolocation({ longitude: 10.001, latitude: 50.0029, accuracy: 5 })
  await map.start()
  const rows = app.page.getByRole('listitem').and(app.inReach)
  await app.tap('Search')
  await app.tap('Food')
  await app.press(rows.first())
  // The name is read from the page because it is needed again: it has to stay on the map as the
  // destination while the start changes.
  const name = await app.page.getByRole('heading').and(app.inReach).last().textContent()
  await app.tap('Go here')
  await expect(app.control('My location')).toBeVisible()
  await expect(app.control(name!)).toBeVisible()

  await app.tap('My location')
  await app.tap('Search')
  await app.tap('Bank')
  await expect(rows.first()).toContainText('Banko')
  // The start is still to be chosen.
  await app.tap('Close')
  await expect(app.control('Set As Start')).toBeVisible()
  await app.tap('Search')
  await app.field().fill('klinika')
  await app.field().press('Enter')
  await app.press(rows.filter({ hasText: 'Klinika Riva' }))
  await expect(app.control('Klinika Riva')).toBeVisible()
  await expect(app.control(name!)).toBeVisible()
  await app.tap('Route Analyst')
  await app.tap('Road Details')
  // Takes `Distance:412.5m` but not `Distance:1.2km`: the length has to be given in metres.
  await expect(app.page.getByText(/^Distance:\d+(\.\d+)?m$/)).toBeVisible()
})
