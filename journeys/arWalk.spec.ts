/*
 * Plays walks on the AR collecting page in a browser whose phone stands wherever the test puts it,
 * and checks what the page shows against what it has stored. The first journey saves a region,
 * leaves a second walk unsaved and opens a new page in the same browser context, so the walk has
 * to come back from storage. The second journey has plain geolocation only and looks at the first
 * step and at a corrected place. Both begin by opening the form, and it has to be confirmed before
 * positions are awaited.
 */
import { type BrowserContext, expect, type Page, test } from '@playwright/test'
import { openScript } from './fixtures/openScript'
import { bringPlainPhone, bringTrackingPhone, stand } from './fixtures/phones'
import type { ArPages } from './pages/arPages'

/**
 * Lives only in the page that the script opens. Here it is just a type, so it can be used in
 * functions given to evaluate and nowhere else.
 */
declare const arPages: ArPages

async function open(context: BrowserContext): Promise<Page> {
  const page = await openScript(context, 'arPages.tsx')
  await page.evaluate(() => arPages.open())
  await page.touchscreen.tap(5, 5)
  const datasets = { datasetName: 'CollectSceneForm', datasetPointName: 'CollectPointSceneForm' }
  const params = { datasourceAlias: 'Walks', ...datasets, point: { x: 10.001, y: 50 } }
  // The function runs in the browser and can't see the variables around it, so the parameters are
  // handed over as an argument.
  await page.evaluate((given) => arPages.go('CollectSceneFormView', given), params)
  await page.getByRole('button', { name: 'Confirm' }).tap()
  // Callers start walking as soon as they have the page, so it is returned only after the form has
  // gone.
  await expect(page.getByRole('button', { name: 'Confirm' })).toBeHidden()
  return page
}

/**
 * Corners are places in metres from one common origin, not steps from the last corner: after [10,
 * 0], the corner [10, 10] is ten metres further south. A corner must change the shown length, or
 * the wait for another text runs out.
 */
async function walk(page: Page, ...corners: (readonly [east: number, south: number])[]): Promise<void> {
  const length = page.getByText(/^Total Length:/)
  // A way begins where the phone stands when the first position is taken.
  await expect.poll(() => page.evaluate(() => arPages.drafts())).toBeGreaterThan(0)
  for (const [east, south] of corners) {
    // Read before the phone moves. Read afterwards, the text could already be the new one, and the
    // wait below would look for a change that has happened.
    const before = await length.innerText()
    await stand(page, { east, south, down: 20 })
    // Whoever goes on sooner may cut the corner.
    await expect(length).not.toHaveText(before)
  }
}

test('whoever walks round a pond has its area; a walk that the page took along is a line the next time', async ({
  context,
}) => {
  await bringTrackingPhone(context)
  const page = await open(context)
  // Too early: the walk goes on.
  await page.getByRole('button', { name: 'Save Region' }).tap()
  await expect(page.getByText(/^A region needs at least three places/)).toBeVisible()
  // Four sides of 10 m lead back to the start, which gives the 40 m below and, as 10 x 10, the
  // area of 100 that is expected after the restart.
  await walk(page, [10, 0], [10, 10], [0, 10], [0, 0])
  await expect(page.getByText('Total Length:40m')).toBeVisible()
  await page.getByRole('button', { name: 'Save Region' }).tap()
  await expect(page.getByText('Save Success')).toBeVisible()
  await page.getByRole('button', { name: 'New Data' }).tap()
  await expect(page.getByText('Total Length:0m')).toBeVisible()
  await walk(page, [5, 0], [10, 0])
  // The place where the walk begins and two corners make three drafts. They have to be stored
  // before the page closes, since this walk is never saved by hand.
  await expect.poll(() => page.evaluate(() => arPages.drafts())).toBe(3)
  await page.close()

  const next = await open(context)
  // An array given to toMatchObject must match in length, too, so there are exactly two records.
  // The line is 5 m + 5 m = 10 m, within 0.05; the area may be off by less than 0.5.
  expect(await next.evaluate(() => arPages.stored('Walks', 'CollectSceneForm'))).toMatchObject([
    { area: expect.closeTo(100, 0) },
    { line: expect.closeTo(10, 1) },
  ])
  await next.getByRole('button', { name: 'Recorded before' }).tap()
  await next.getByRole('button', { name: /^Menu Region_/ }).tap()
  await next.getByText('Rename', { exact: true }).tap()
  await next.getByRole('textbox').fill('Pond')
  await next.getByRole('button', { name: 'Confirm' }).tap()
  await next.getByRole('button', { name: 'Menu Pond' }).waitFor()
  await next.getByRole('button', { name: /^Menu Line_/ }).tap()
  await next.getByText('Delete', { exact: true }).tap()
  await expect(next.getByRole('button', { name: /^Menu / })).toHaveCount(1)

  await next.getByRole('button', { name: 'Batch Operation' }).tap()
  await next.getByText('Batch Delete', { exact: true }).tap()
  const pond = next.getByRole('checkbox', { name: 'Pond' })
  await pond.tap()
  await expect(pond).toBeChecked()
  // What was ticked doesn't outlast its list.
  const source = next.getByRole('button', { name: 'Datasource' })
  await source.tap()
  await expect(pond).toBeHidden()
  await source.tap()
  await expect(pond).not.toBeChecked()
  await next.getByRole('button', { name: 'Complete' }).tap()
  // Names match by parts unless exact is set, and the button "Menu Pond" contains this one.
  await next.getByRole('button', { name: 'Pond', exact: true }).tap()
  await expect(next.getByRole('button', { name: 'Pond', exact: true })).toBeHidden()

  // Whichever way the page is left, its walk is kept and its datasource closed.
  await walk(next, [3, 0], [6, 0])
  await next.evaluate(() => arPages.leave())
  await expect.poll(() => next.evaluate(() => arPages.isOpen('Walks'))).toBe(false)
  // The line deleted above hasn't come back: the second record is the walk that was just left.
  expect(await next.evaluate(() => arPages.stored('Walks', 'CollectSceneForm'))).toMatchObject([
    { area: expect.closeTo(100, 0) },
    { line: expect.any(Number) },
  ])
})

test('a phone that only knows its position counts the first step, too', async ({ context }) => {
  await bringPlainPhone(context)
  await context.grantPermissions(['geolocation', 'camera'])
  const start = { longitude: 10.001, latitude: 50, accuracy: 4 }
  await context.setGeolocation(start)
  const page = await open(context)
  // Moves the phone east by 10 / 71,696, about 0.00014 degrees, which at this latitude is the ten
  // metres that the length should show.
  await context.setGeolocation({ ...start, longitude: start.longitude + 10 / 71_696 })
  await expect(page.getByText(/^Total Length:(9|10)\b/)).toBeVisible()

  // The place that was said last is the one to correct.
  const longitude = page.getByRole('textbox').first()
  await page.getByRole('button', { name: 'Setting' }).tap()
  await longitude.fill('10.002')
  await page.getByRole('button', { name: 'Confirm' }).tap()
  await expect(longitude).toBeHidden()
  // Opened a second time, the settings have to show what the page took over, not what was left in
  // a field.
  await page.getByRole('button', { name: 'Setting' }).tap()
  await expect(longitude).toHaveValue('10.002')
})
