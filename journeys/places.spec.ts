import type { Page } from '@playwright/test'
import { hearTitle, say } from './fixtures/hearTitle'
import { expect, test } from './fixtures/mapScreen'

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
  await expect(app.control('Clear history')).toHaveCount(0)
  await app.offline()
  await app.tap('Food')
  await expect(rows).toHaveCount(12)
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
  const kept = rowsOn(app.page)
  await app.tap('Search')
  await expect(kept).toHaveText(['Café 1Harbour Road 1'])
  await app.tap('Clear history')
  await expect(kept).toHaveCount(0)
  await app.field().fill('MAIN street')
  await app.field().press('Enter')
  await app.press(kept.filter({ hasText: 'Main Street' }))
  await expect(app.page.getByRole('heading', { name: 'Main Street' })).toBeVisible()
  await app.tap('Close')
  await expect(app.control('Undo')).toBeInViewport()
})
