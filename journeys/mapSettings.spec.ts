/*
 * Changes the settings of a map through its pages and checks what is shown, refused, saved and
 * restored. `openSettings` goes from the map to a group of settings, `hold` opens the fields of a
 * row, `type` fills and submits one, and `value` finds the row to read the result. The pages lie
 * on top of each other, so a test has to step back through them one at a time before it can leave
 * the map. Reopening the map then shows what was really stored.
 */
import type { Locator } from '@playwright/test'
import type { App } from './fixtures/app'
import { expect, test } from './fixtures/mapScreen'
import type { Field } from './pages/field'

declare const field: Field

/**
 * The definition written to `utm50.prj`. Its central meridian of 117 and false easting of 500,000
 * explain the coordinates expected at the end of the test that uses it.
 */
const utm50 =
  'PROJCS["WGS_1984_UTM_Zone_50N",GEOGCS["GCS_WGS_1984",DATUM["D_WGS_1984",SPHEROID["WGS_1984",6378137.0,298.257223563]],PRIMEM["Greenwich",0.0],UNIT["Degree",0.0174532925199433]],PROJECTION["Transverse_Mercator"],PARAMETER["False_Easting",500000.0],PARAMETER["False_Northing",0.0],PARAMETER["Central_Meridian",117.0],PARAMETER["Scale_Factor",0.9996],PARAMETER["Latitude_Of_Origin",0.0],UNIT["Meter",1.0]]'

/** A long press on the number of a row opens its fields. */
async function hold(app: App, name: string): Promise<void> {
  // The button is held down for 700 ms, as a plain click would not count as a long press.
  await app.control(name).click({ delay: 700 })
}

async function openSettings(app: App, group: string): Promise<void> {
  await app.tap('Setting')
  await app.tap(group)
}

const value = (app: App, name: string): Locator => app.control(name)

async function type(app: App, field: string, text: string): Promise<void> {
  // `fill` replaces what stood in the field, so a refused entry need not be cleared before the
  // next one.
  await app.field(field).fill(text)
  await app.page.keyboard.press('Enter')
}

test('changed settings are asked about, and kept only when saved @both', async ({ app, map }) => {
  const names = [
    'Map Anti-aliasing',
    'Fix Symbol Angle',
    'Fix Text Angle',
    'Fix Text Direction',
    'Show overlays',
  ]
  // Gives the switches in the order of `names`. `exact` keeps a name from matching another switch
  // that merely contains it.
  const states = () =>
    Promise.all(names.map((name) => app.page.getByRole('switch', { name, exact: true }).isChecked()))
  const leaveSettings = async () => {
    // Each step back takes one header away. Waiting for 3 and then 2 of them keeps the next key
    // from being pressed while the former page is still closing.
    for (const headers of [3, 2]) {
      await map.backKey()
      await expect(app.page.getByRole('banner')).toHaveCount(headers)
    }
    await map.back()
  }
  await map.start()
  await openSettings(app, 'Basic Settings')
  await expect(app.page.getByRole('switch', { name: 'Show overlays' })).toBeVisible()
  const before = await states()
  // Turns every switch around instead of setting fixed values, so the test does not depend on how
  // they stand at first.
  const changed = before.map((on) => !on)
  for (const name of names) await app.tap(name)
  await expect.poll(states).toEqual(changed)
  await app.tap('Rotation Angle')
  // One degree beyond the limit. The refusal leaves the field open, so 30 can be typed into it
  // right after.
  await type(app, 'Rotation Angle', '361')
  await app.tap('Confirm')
  await app.says('Rotation angle should be between -360° and 360°')
  await type(app, 'Rotation Angle', '30')
  // For so long a further tap means the first one.
  await app.page.waitForTimeout(1600)
  await app.tap('Confirm')
  await expect(value(app, 'Rotation Angle')).toContainText('30°')
  await leaveSettings()
  await app.tap('Save')
  await app.says('Saved Successfully')

  await map.reopen()
  await openSettings(app, 'Basic Settings')
  await expect.poll(states).toEqual(changed)
  // Pressing the title beside the switch must work as well. This change is then discarded, so the
  // next visit has to show the saved states again.
  await app.press(app.page.getByText('Show overlays').and(app.inReach))
  await expect.poll(states).not.toEqual(changed)
  await leaveSettings()
  await app.tap("Don't Save")

  await map.reopen()
  await openSettings(app, 'Basic Settings')
  await expect.poll(states).toEqual(changed)
  await leaveSettings()
  // North is up whenever a map opens. That is no change.
  await app.says('Closing')
})

test('the map shows what was typed, and refuses what makes no sense @both', async ({ app, map, context }) => {
  // The Copy button writes to the clipboard and the test reads it, and the browser wants leave for
  // both.
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await map.start()
  await openSettings(app, 'Bounds Settings')
  await hold(app, 'Map Scale')
  // A word, a scale of zero and a number with a thousands separator are all refused, although the
  // row itself shows the scale with such a comma.
  for (const refused of ['abc', '0', '25,000']) {
    await type(app, 'Map Scale 1:', refused)
    await app.says('Input error! Please enter a number')
  }
  await type(app, 'Map Scale 1:', '50000')
  await expect(value(app, 'Map Scale')).toHaveText('1:50,000')
  // Whoever is done taps beside the field, which may be the row's own title.
  await hold(app, 'Map Scale')
  await app.page.getByText('Map Scale', { exact: true }).click()
  await expect(app.field('Map Scale 1:')).toHaveCount(0)

  await app.press(app.page.getByText('Map Center').and(app.inReach))
  await type(app, 'Map Center x:', '116.39')
  await type(app, 'Map Center y:', '39.90')
  // Both numbers are shown with six decimals, whatever was typed: `39.90` becomes `39.900000`.
  // Between the slash and the second number a line break or blanks may stand.
  await expect(value(app, 'Map Center')).toHaveText(/^116.390000\/\W*39.900000$/)
  await app.picture('bounds')

  await app.tap('Current View Bounds')
  // Kept to compare with after a refused entry, which must leave the row unchanged.
  const left = (await value(app, 'Left').textContent()) ?? ''
  await app.tap('Copy')
  await app.says('Coping success!')
  const lines = (await app.page.evaluate(() => navigator.clipboard.readText())).split('\n')
  // The copied text ends with a line break, so splitting it leaves an empty last piece.
  expect(lines.map((line) => line.split(':')[0])).toEqual(['Left', 'Bottom', 'Right', 'Top', ''])
  // The lines are left, bottom, right and top, so the gap skips the bottom. The mean of west and
  // east has to be the longitude typed before, to within half a millionth of a degree.
  const [west, , east] = lines.map((line) => Number(line.split(':')[1]))
  expect((west! + east!) / 2).toBeCloseTo(116.39, 6)

  await hold(app, 'Left')
  // The map is centred on 116.39, so a left edge at 117 would lie beyond the right one and make
  // the width negative.
  await type(app, 'Left', '117')
  await app.says(/Both height and width/)
  await expect(value(app, 'Left')).toHaveText(left)
})

test('the map takes its coordinate system from a file, and its datum by parameters', async ({ app, map }) => {
  await map.start({
    more: (page) =>
      page.evaluate(async (definition) => {
        await field.files.write('/Quorvi/utm50.prj', definition)
        // The bracket is never closed, so this file can't be read as a coordinate system.
        await field.files.write('/Quorvi/broken.prj', 'PROJCS["broken"')
      }, utm50),
  })
  // Waits for the title of the topmost header, so the next tap can't land on the page that is
  // being left. The pages beneath keep their own headers, hence `last`.
  const stepBack = async (title: string) => {
    await map.backKey()
    await expect(app.page.getByRole('banner').last()).toContainText(title)
  }
  await openSettings(app, 'Bounds Settings')
  // The centre is set in degrees while the map still uses them. After saving, the same place is
  // expected in metres of the new system.
  await hold(app, 'Map Center')
  await type(app, 'Map Center x:', '116.39')
  await type(app, 'Map Center y:', '39.90')
  await expect(value(app, 'Map Center')).toContainText('39.900000')
  await stepBack('Map View')

  await app.tap('Coordinate System Settings')
  const title = app.page.getByRole('heading', { name: 'Coordinate System Settings' })
  expect((await title.boundingBox())!.height, 'one line of smaller letters').toBeLessThan(25)
  // The first tap turns the projection off and with it the choice of a method; the second turns
  // both on again for the steps that follow.
  await app.tap('Enable Dynamic Projection')
  await expect(value(app, 'Transfer Method')).toBeDisabled()
  await app.tap('Enable Dynamic Projection')
  await expect(value(app, 'Transfer Method')).toBeEnabled()
  await app.tap('Copy Coordinate System')
  await app.tap('From File')
  await app.tap('broken.prj')
  await app.says('Not a supported coordinate system file')
  // The refused file leaves the list open, so the good one can be chosen from the same page.
  await app.tap('utm50.prj')
  await app.says('Coordinate system replication successfully')
  await stepBack('Copy Coordinate System')
  await stepBack('Coordinate System Settings')
  await expect(app.page.getByText('WGS 84 / UTM zone 50N')).toBeVisible()
  // The new system starts without a method of transfer, which is what the following steps change.
  await expect(value(app, 'Transfer Method')).toContainText('None')

  await app.tap('Transfer Method')
  await app.tap('Position Vector(7-para)')
  await hold(app, 'Proportional Difference')
  // A refused value keeps the field open, so the right one is typed straight after.
  await type(app, 'Proportional Difference', 'much')
  await app.says('Param error! Please enter a number')
  await type(app, 'Proportional Difference', '-0.219')
  await expect(value(app, 'Proportional Difference')).toHaveText('-0.219 ppm')
  await app.picture('datum')
  // The parameters are taken over with Confirm, not by typing them alone.
  await app.tap('Confirm')
  await app.says('Set Successfully')
  await stepBack('Coordinate System Settings')
  await expect(app.page.getByText('Position Vector(7-para)')).toBeVisible()
  await stepBack('Map View')
  await map.return()
  await map.back()
  await app.tap('Save')
  await app.says('Saved Successfully')

  await map.reopen()
  await openSettings(app, 'Bounds Settings')
  // Keeps only digits, dots and slashes before splitting, so separators and line breaks can't
  // disturb the numbers: `447,854.531/ 4,416,836.352` becomes [447854.531, 4416836.352]. A minus
  // sign would be lost too, so this suits positive coordinates only.
  const center = async () =>
    ((await value(app, 'Map Center').textContent()) ?? '')
      .replace(/[^\d./]/g, '')
      .split('/')
      .map(Number)
  const [x, y] = await center()
  // The longitude 116.39 lies west of the central meridian 117, so the easting is about 52,145 m
  // below the 500,000 given to that meridian. The stored map may be off by less than a tenth of a
  // metre.
  expect(Math.hypot(x! - 447_854.531, y! - 4_416_836.352)).toBeLessThan(0.1)
  await stepBack('Map View')
  await app.tap('Coordinate System Settings')
  await expect(app.page.getByText('WGS 84 / UTM zone 50N')).toBeVisible()
  await expect(app.page.getByText('Position Vector(7-para)')).toBeVisible()
  await app.tap('Transfer Method')
  await app.picture('methods')
  await app.tap('Position Vector(7-para)')
  // The parameter itself must have been saved, not just the name of the method.
  await expect(value(app, 'Proportional Difference')).toHaveText('-0.219 ppm')
  await stepBack('Transfer Method')
  // Choosing None needs no parameters and no Confirm: it is applied at once.
  await app.tap('None')
  await app.says('Set Successfully')
  await expect(value(app, 'Transfer Method')).toContainText('None')
})
