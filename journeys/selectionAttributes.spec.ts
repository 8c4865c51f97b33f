/*
 * A finger draws a rectangle over a map, and the attributes of what it caught are edited in a
 * table. The table is then switched to another layer, an object is shown on the map and found
 * again, and a search narrows the rows. At the end the map is opened anew, which shows that the
 * first edit was stored.
 */
import type { App } from './fixtures/app'
import { AttributeTable, openTable } from './fixtures/attributeTable'
import { expect, test } from './fixtures/siteMap'

/** Draws a rectangle over the whole map with one finger, and opens the attributes of what lies in it. */
async function openSelected(app: App): Promise<AttributeTable> {
  const { page } = app
  await app.tap('Tools')
  await app.tap('Rectangle Select')
  const attributes = page.getByRole('toolbar').getByRole('button', { name: 'Attribute', exact: true })
  await expect(attributes).toBeInViewport({ ratio: 1 })
  await app.settled()
  // The touchscreen of Playwright can only tap, so the drag is sent through the DevTools protocol,
  // which needs a Chromium browser.
  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints })
  const table = new AttributeTable(app)
  await touch('touchStart', { x: 4, y: 100 })
  // The finger passes (190, 300) and (290, 500) and ends at (380, 680), so the rectangle spans
  // from (4, 100) to there.
  for (const y of [300, 500, 680]) await touch('touchMove', { x: y / 2 + 40, y })
  await touch('touchEnd')
  // The map says nothing while it looks for what lies in the rectangle.
  await expect(async () => {
    // Runs again until a row is there. The button is pressed only while it can be reached, since a
    // table that is opening may already cover it.
    if (await attributes.and(app.inReach).isVisible()) await app.press(attributes)
    await expect(table.row(1)).toBeVisible({ timeout: 1500 })
  }).toPass()
  return table
}

test('the attributes of a selection are edited, found and shown on the map, layer by layer', async ({
  app,
  map,
}) => {
  await map.make({ withBaseMap: false })
  const table = await openSelected(app)
  await table.locate('40')
  await table.edit(40, 'NAME', 'Spring')

  await app.tap('Layer')
  await app.press(app.page.getByRole('option', { name: 'Blocks' }))
  await table.expectCell(4, 'NAME', 'B04')
  await app.press(table.row(4).getByRole('rowheader'))
  await app.tap('Associate')
  await expect(app.page.getByRole('grid')).toHaveCount(0)
  await app.tap('Cancel')
  await expect(table.row(4)).toHaveAttribute('aria-selected', 'true')

  await app.tap('Search')
  await app.field().fill('b1')
  await app.page.keyboard.press('Enter')
  // Of the blocks, B10, B11 and B12 contain the text, whatever its case. The third row found is
  // thus row 12 of the whole table, and the edit must show up there once the search is left.
  await table.expectCell(3, 'NAME', 'B12')
  await table.edit(3, 'NAME', 'North')
  await map.backKey()
  await table.expectCell(12, 'NAME', 'North')
  await table.step('Undo')
  await table.expectCell(12, 'NAME', 'B12')

  await map.reopen()
  const wells = await openTable(app, 'Wells')
  await wells.locate('40')
  await wells.expectCell(40, 'NAME', 'Spring')
})
