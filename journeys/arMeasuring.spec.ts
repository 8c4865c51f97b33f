/*
 * Measures and draws in the camera's picture with simulated phones, some tracking their position
 * and some with sensors alone. A test sets how the phone is held, taps the middle of the picture,
 * and compares the resulting length, height or coordinates with simple geometry. Results are read
 * from the page's text and, where something is saved, from the stored features. The phone must be
 * brought into the browser context before a page is opened in it.
 */
import { type BrowserContext, expect, type Page, test } from '@playwright/test'
import type { MeasureType } from '../src/screens/ar/MeasureAreaView'
import { openScript } from './fixtures/openScript'
import { bringAskingPhone, bringTrackingPhone, downTo, type Stance, stand } from './fixtures/phones'
import type { ArPages } from './pages/arPages'

declare const arPages: ArPages

/**
 * Opens the measuring screen for one kind of measurement at a fixed place, 10.001 east and 50
 * north. The tap in the corner gives the page a user gesture before the screen starts. Kinds with
 * "draw" in their name, such as drawLine and arDrawPoint, also have the question about the compass
 * answered; measureLength does not.
 */
async function open(context: BrowserContext, measureType: MeasureType): Promise<Page> {
  const page = await openScript(context, 'arPages.tsx')
  await page.evaluate(() => arPages.open())
  await page.touchscreen.tap(5, 5)
  const target = { datasourceAlias: 'Site', datasetName: 'Marks', point: { x: 10.001, y: 50 } }
  await page.evaluate((params) => arPages.go('MeasureAreaView', params), { ...target, measureType })
  if (/draw/i.test(measureType)) await lookSouth(page)
  return page
}

/** Phones without a compass ask for it. */
async function lookSouth(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Confirm' }).tap()
  await expect(page.getByRole('button', { name: 'Confirm' })).toBeHidden()
}

/** Touches the middle of the picture while the phone is held like this. */
async function touch(page: Page, stance: Stance): Promise<void> {
  const room = page.getByRole('application').last()
  // The hint shows that the screen is ready for a point, so the phone is turned and tapped only
  // after it.
  await expect(page.getByText(/^Tap /)).toBeVisible()
  await stand(page, stance)
  const { width, height } = (await room.boundingBox())!
  // The position counts from the corner of the element. Its middle is where the phone points, so
  // the stance alone decides which place is hit.
  await room.tap({ position: { x: width / 2, y: height / 2 } })
}
/**
 * Takes a distance along the ground in metres: touches at 1.5 and 3.5 lie 2.00 m apart.
 */
const touchAt = (page: Page, far: number) => touch(page, { down: downTo(far) })

test('a line that is drawn in the picture gets to its true place, also when the page dies', async ({
  context,
}) => {
  await bringTrackingPhone(context)
  const page = await open(context, 'drawLine')
  await touchAt(page, 1.5)
  await touchAt(page, 3.5)
  await expect(page.getByText('2.00 m')).toBeVisible()
  await page.getByRole('button', { name: 'Save' }).tap()
  await expect(page.getByText('Saved Successfully')).toBeVisible()
  const stored = await page.evaluate(() => arPages.stored())
  expect(stored).toEqual([{ line: expect.closeTo(2, 2), values: {} }])
  // The map came from far away.
  expect(await page.evaluate(() => arPages.mapScale())).toBeCloseTo(1000, -1)
  await touchAt(page, 1.5)
  await touchAt(page, 2.5)
  await expect(page.getByText('1.00 m')).toBeVisible()
  // Both points must have been written as drafts before the page is closed, or there would be
  // nothing for the next page to recover.
  await expect.poll(() => page.evaluate(() => arPages.drafts())).toBe(2)
  // Closes without running unload handlers, like a page that dies, so the drafts are all that the
  // next page can work from.
  await page.close({ runBeforeUnload: false })

  const next = await open(context, 'drawLine')
  await expect(next.getByText('What was drawn or walked last time is stored now.')).toBeVisible()
  const both = [{ line: expect.closeTo(2, 2) }, { line: expect.closeTo(1, 2) }]
  expect(await next.evaluate(() => arPages.stored())).toMatchObject(both)
})

test('sensors alone measure a length and a height over flat ground', async ({ context }) => {
  await bringAskingPhone(context)
  const page = await open(context, 'measureLength')
  // The page came up without a tap.
  await page.getByRole('button', { name: 'Begin' }).tap()
  await touchAt(page, 1.5)
  await touchAt(page, 2.5)
  await expect(page.getByText('1.00 m')).toBeVisible()
  await page.getByRole('button', { name: 'Undo' }).tap()
  await expect(page.getByText('1.00 m')).toBeHidden()

  // The higher the phone is held, the farther away is what it looks at.
  await page.getByRole('button', { name: 'Delete' }).tap()
  await page.getByRole('button', { name: /Height of the phone: 1.50 m/ }).tap()
  // One press raises the height from 1.50 m to 1.55 m, the value that the height measurement shows
  // at the end.
  await page.getByRole('dialog').getByRole('button').nth(1).tap()
  await page.getByRole('button', { name: 'Confirm' }).tap()
  await touchAt(page, 1.5)
  await touchAt(page, 2.5)
  // The tilts are the same as before, so distances grow with the height: 1.00 × 1.55 / 1.50 ≈
  // 1.03.
  await expect(page.getByText('1.03 m')).toBeVisible()

  await page.getByRole('button', { name: 'Back' }).tap()
  await page.evaluate(() => arPages.go('MeasureAreaView', { measureType: 'arMeasureHeight' }))
  await touchAt(page, 3)
  // Over a foot 3 m away, a level look meets the height of the phone, which was kept.
  await touch(page, { down: 0 })
  await expect(page.getByRole('status').getByText('1.55m')).toBeVisible()
})

test('after the device has ended a session, the next one goes on where the device is by then', async ({
  context,
}) => {
  await bringTrackingPhone(context)
  const page = await open(context, 'arDrawPoint')
  await expect(page.getByText(/^Tap /)).toBeVisible()
  // Whoever looks south has the west on the right.
  await stand(page, { east: 20, down: 45 })
  // Leaves time for a picture to be drawn at the new place, so that the page knows of the move
  // before its session ends.
  await page.evaluate(() => new Promise((drawn) => setTimeout(drawn, 100)))
  await page.evaluate(() => window.endSession())
  await page.getByRole('button', { name: 'Try again' }).tap()
  await lookSouth(page)
  await touch(page, { east: 20, down: downTo(3) })
  await page.getByRole('button', { name: 'Save' }).tap()
  await expect(page.getByText('Saved Successfully')).toBeVisible()
  // The divisors are metres per degree of longitude and of latitude at 50° north. Going 20 m west
  // takes about 0.000279° from the longitude, and looking 3 m ahead to the south about 0.000027°
  // from the latitude. Six decimals allow an error of some centimetres.
  const west = 10.001 - 20 / 71_696
  const point = [expect.closeTo(west, 6), expect.closeTo(50 - 3 / 111_229, 6)]
  expect(await page.evaluate(() => arPages.stored())).toEqual([{ point, values: {} }])
})

test('whoever chooses the marks that take it says where they stand, and collects there', async ({
  context,
}) => {
  await bringTrackingPhone(context)
  const page = await openScript(context, 'arPages.tsx')
  await page.evaluate(() => arPages.open())
  await page.evaluate(() => arPages.addMarks())
  await page.touchscreen.tap(5, 5)
  // Starts at the choice of a layer instead of the measuring screen, so the place has to be typed
  // in and is not handed over as a parameter.
  await page.evaluate(() => arPages.go('ChooseTaggingLayer', { type: 'arMeasureCollect' }))
  await page.getByRole('button', { name: 'My Marks' }).tap()
  // No place on the earth.
  await page.getByRole('textbox', { name: 'X Coordinate' }).fill('10.001')
  await page.getByRole('textbox', { name: 'Y Coordinate' }).fill('500')
  await page.getByRole('button', { name: 'Sure' }).tap()
  await expect(page.getByText('Please enter current position')).toHaveCount(2)
  // The X Coordinate is still filled in, so correcting this one field is enough.
  await page.getByRole('textbox', { name: 'Y Coordinate' }).fill('50')
  await page.getByRole('button', { name: 'Sure' }).tap()
  await page.getByRole('button', { name: 'Confirm' }).tap()
  await expect(page.getByText('View Distence:')).toBeVisible()
})
