/*
 * Fits datasets to a reference by pairs of control points, once with two pairs and once with a
 * saved quadratic registration applied to other data. `start` makes the plan and opens the module,
 * `choose` selects the datasets, and `place` sets the pairs. `stored` then closes the application
 * and reads the results, so it has to be the last step. The expected coordinates follow from the
 * typed pairs and not from the places touched.
 */
import type { Locator } from '@playwright/test'
import type { App } from './fixtures/app'
import { expect, type MapScreen, test } from './fixtures/mapScreen'
import { openScript } from './fixtures/openScript'
import type { Plan } from './pages/plan'

declare const plan: Plan

/**
 * Source first, then target: `place` relies on this order when it fills the four fields of a pair.
 */
type Pair = [x: number, y: number, toX: number, toY: number]

async function start(app: App, map: MapScreen): Promise<void> {
  const page = await openScript(app.context, 'plan.ts')
  await page.evaluate(() => plan.make('MAP_ANALYST'))
  await page.close()
  await app.open()
  await map.open('Data Processing')
}

/** Ends the application and reads what is kept. */
async function stored(app: App, ...datasets: string[]) {
  await app.page.close()
  const page = await openScript(app.context, 'plan.ts')
  return page.evaluate((names) => Promise.all(names.map(plan.read)), datasets)
}

async function choose(app: App, datasets: string[], next: string): Promise<void> {
  for (const dataset of datasets) await app.tap(dataset)
  // The name may be there more than once while pages lie on each other; the last one is pressed.
  await app.press(app.control(next).last())
}

const half = (app: App, name: string): Locator => app.page.getByRole('application', { name, exact: true })

/** Touches both halves, then types where the points are. */
async function place(app: App, pairs: Pair[]): Promise<void> {
  // A half shows its datasets once it knows them.
  for (const name of ['Source', 'Target']) {
    const status = half(app, name).getByRole('status')
    await expect(status).toBeVisible()
    const { width, height } = (await half(app, name).boundingBox())!
    for (const n of pairs.keys()) {
      await app.settled()
      // Four touches in a row, then 50 pixels down, to keep the points apart: the sixth, with n =
      // 5, lies 35 left of the middle and 20 below it. The exact spot does not matter, since the
      // numbers are typed over it afterwards.
      const position = { x: width / 2 - 80 + 45 * (n % 4), y: height / 2 - 30 + 50 * Math.floor(n / 4) }
      await half(app, name).tap({ position })
      // The status counts the points, so waiting for the new number keeps one touch from
      // overtaking the next.
      await expect(status).toContainText(`  ${n + 1}  X`)
    }
  }
  await app.tap('Detail')
  // The index in a pair selects the label and n + 1 the pair, which gives names such as `TargetY
  // 2` for the last number of the second pair.
  for (const [n, numbers] of pairs.entries())
    for (const [field, number] of numbers.entries())
      await app.field(`${['SourceX', 'SourceY', 'TargetX', 'TargetY'][field]} ${n + 1}`).fill(String(number))
  await app.picture('coordinates')
  await app.press(app.control('Done').last())
}

/** Another place for the second target, which counts only once the list of all pairs is confirmed; a third pair goes again. */
async function pickAnew(app: App): Promise<void> {
  const pairs = app.page.getByRole('group', { name: /^Serial number/ }).and(app.inReach)
  for (const name of ['Source', 'Target']) await half(app, name).tap({ position: { x: 60, y: 200 } })
  await app.tap('Detail')
  // `nth` counts from zero, so this is the third pair, the one just added.
  await app.press(pairs.nth(2).getByRole('button', { name: 'Delete' }))
  await expect(pairs).toHaveCount(2)
  await app.press(pairs.nth(1).getByRole('button', { name: 'Reselect point' }))
  await app.settled()
  await half(app, 'Target').tap({ position: { x: 90, y: 220 } })
  await app.tap('Done')
  // Eastings in zone 3 of Gauss-Kruger are counted from 3500000 at its middle meridian, so a
  // touched place starts with 35000, while the typed 100 of the first pair has to stay.
  await expect(app.field('TargetX 2')).toHaveValue(/^35000/)
  await expect(app.field('TargetX 1')).toHaveValue('100')
  // In one place for both, neither pair is off.
  const errors = pairs.getByText(/^± .* m$/)
  await expect(errors.first()).not.toHaveText('± 0.000 m')
  for (const [field, number] of Object.entries({ SourceX: 0, SourceY: 0, TargetX: 100, TargetY: 100 }))
    await app.field(`${field} 2`).fill(String(number))
  await expect(errors).toHaveText(['± 0.000 m', '± 0.000 m'])
  // Leaves without Done, so these last numbers are dropped. If they were kept, both pairs would be
  // one place and no scale could follow from them.
  await app.press(app.control('Back').last())
}

async function saveAs(app: App, dataset: string, name: string): Promise<void> {
  await app.tap(`Save as: ${dataset}`)
  await app.tap(`Result dataset: ${dataset}`)
  await app.field().fill(name)
  await app.tap('Confirm')
  await expect(app.control(`Result dataset: ${name}`)).toBeVisible()
}

test('a plan is brought to where it belongs by two control points, and stays as it was itself @both', async ({
  app,
  map,
}) => {
  await start(app, map)
  await app.tap('Process')
  await app.tap('New Registration')
  await choose(app, ['Hydrants', 'Drawing'], 'Registration refer dataset add')
  await choose(app, ['Houses'], 'Registration')
  await place(app, [
    [0, 0, 100, 100],
    [10, 20, 120, 160],
  ])
  await app.tap('Run')
  await app.says('Please set 1 control point')
  await pickAnew(app)
  await app.tap('Arithmetic')
  await expect(app.control('Registration offset (1 control points)')).toBeVisible()
  // Two pairs are set, so the methods for one and for two are offered and the one that needs four
  // is not.
  await expect(app.control('Registration line (at least 4 control points)')).toHaveCount(0)
  await app.tap('Registration rectangle (2 control points)')
  await app.settled()
  await app.picture('control points')
  await map.backKey()
  await expect(app.page.getByText(/kept in no file/)).toBeVisible()
  await app.tap('Cancel')
  await app.tap('Run')
  // Only `Hydrants` gets a dataset of its own for the result; `Drawing` is changed in place.
  await saveAs(app, 'Hydrants', 'moved')
  await app.picture('run')
  await app.tap('Done')
  await app.says('Execute success')

  const [moved, before, drawing] = await stored(app, 'moved', 'Hydrants', 'Drawing')
  // The pairs give x = 100 + 2x and y = 100 + 3y, as 0 to 10 becomes 100 to 120 and 0 to 20
  // becomes 100 to 160. So 5, 5 goes to 110, 115, and 10, 20 lands on its own control point.
  expect(moved.places).toEqual([
    [110, 115],
    [120, 160],
  ])
  expect([moved.system, before.system]).toEqual(['DHDN / 3-degree Gauss-Kruger zone 3', ''])
  // `Hydrants` still has its old places and no system. `Drawing` was overwritten: 102, 103 is what
  // the same formula makes of 1, 1.
  expect([before.places, drawing.places]).toEqual([
    [
      [5, 5],
      [10, 20],
    ],
    [[102, 103]],
  ])
})

test('a saved registration does the same to other data at once', async ({ app, map }) => {
  await start(app, map)
  await app.tap('Process')
  await app.tap('New Registration')
  await choose(app, ['Hydrants'], 'Registration refer dataset add')
  await choose(app, ['Houses'], 'Registration')
  // The remainder spoils the regular curve on purpose: with plain squares all seven points would
  // lie on one parabola, and a quadratic fit has no single solution there.
  const places = [0, 1, 2, 3, 4, 5, 6].map((n) => [n * 3, (n * n) % 11] as const)
  // For n = 3 the source 9, 9 gets the target 9.81, 10.62. The formula is itself quadratic, so the
  // method can reproduce it exactly.
  const bend = ([x, y]: readonly [number, number]): Pair => [x, y, x + 0.01 * x * x, y + 0.02 * x * y]
  await place(app, places.map(bend))
  await app.tap('Arithmetic')
  await app.tap('Registration quadratic (at least 7 control points)')
  await app.tap('Export')
  await app.field().fill('quad1')
  await app.tap('Confirm')
  await app.says('Export success')

  await app.restart()
  await map.open('Data Processing')
  await app.tap('Process')
  await app.tap('Rapid Registration')
  // No reference dataset is chosen this time; the saved file brings all that the registration
  // needs.
  await choose(app, ['Valves'], 'Registration')
  await app.tap('Done')
  await app.says('Please selectRegistration info file')
  await app.page.getByText('Please selectRegistration info file').last().tap()
  await app.tap('quad1')
  await app.tap('Done')
  await app.says('Execute success')
  const [{ places: kept }] = await stored(app, 'Valves')
  // The bend takes 10, 10 to 10 + 0.01 · 100 = 11 and 10 + 0.02 · 100 = 12. The tolerance covers
  // the rounding of the fit and of the export.
  expect(kept).toEqual([[expect.closeTo(11, 6), expect.closeTo(12, 6)]])
})
