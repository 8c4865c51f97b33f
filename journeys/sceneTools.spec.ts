/*
 * Two journeys work in a 3D scene with touches. The first drives the tools on a page of their own:
 * a box is drawn and committed, and taps on three towers show by their answers what the box left
 * standing. The second makes a scene with a script page, opens it in the whole app, and there
 * measures, writes a text, reads attributes and seeks a path. It then restarts the app, so that
 * what is found afterwards must have been stored.
 */
import type { Locator } from '@playwright/test'
import { expect, test } from './fixtures/app'
import { colorsAt } from './fixtures/colorsAt'
import { agree, back } from './fixtures/home'
import { openScript } from './fixtures/openScript'
import { stroke } from './fixtures/stroke'
import type { SceneTools } from './pages/sceneTools'

declare const sceneTools: SceneTools

test('a box cuts out one tower or all others, of chosen layers, and its height is dragged', async ({
  context,
  viewport,
}) => {
  const page = await openScript(context, 'sceneTools.tsx')
  await page.evaluate(() => sceneTools.open())
  const [x, y] = [viewport!.width / 2, viewport!.height / 2]
  // The towers stand in one row on the screen. The box drawn below reaches 60 pixels to either
  // side of the middle, so Birch at 0 lies in it, while Ash at -157 and Cedar at +165 lie outside.
  const towers = { Ash: x - 157, Birch: x, Cedar: x + 165 }
  /** Touches them in this order, and hears of as many as are wanted. */
  const touch = async (names: readonly (keyof typeof towers)[], wanted: readonly string[]) => {
    // Empties the list in place, so that answers from an earlier round can't count in this one.
    await page.evaluate(() => sceneTools.touched.splice(0))
    for (const name of names) {
      // Two quick taps would be one that zooms.
      await page.waitForTimeout(350)
      await page.touchscreen.tap(towers[name], y)
    }
    await expect.poll(() => page.evaluate(() => sceneTools.touched)).toEqual(wanted)
  }
  /** Until nothing slides any more: what is pressed on its way is scrolled to. */
  const still = async (control: Locator) => {
    await control.waitFor()
    // Counts the animations of the whole document, not just those of the control, since a sliding
    // parent moves it as well. An animation without end would keep this above zero until the poll
    // gives up.
    const moving = () => page.evaluate(() => document.getAnimations().length)
    await expect.poll(moving, { intervals: [50] }).toBe(0)
    return control
  }
  const press = async (control: Locator) => (await still(control)).tap()
  const tap = (name: string) => press(page.getByRole('button', { name, exact: true }))

  await tap('Box Clip')
  await stroke(page, [
    { x: x - 60, y: y - 60 },
    { x: x + 60, y: y + 60 },
  ])
  await tap('Commit')
  await expect(page.getByRole('button', { name: 'Clip inner' })).toBeVisible()
  // The tower that should answer is touched last. Once its name has come, the two touches before
  // it have had their time, and a wrong answer of theirs would stand in front of it.
  await touch(['Ash', 'Cedar', 'Birch'], ['Birch'])
  // Pressing this turns the box round: the same box now takes away Birch and leaves Ash and Cedar.
  await tap('Clip inner')
  await touch(['Birch', 'Ash', 'Cedar'], ['Ash', 'Cedar'])

  await tap('Layers')
  const layer = page.getByRole('checkbox', { name: 'Towers' })
  // The box still cuts what is inside it, but Towers is no longer among its layers, so Birch
  // answers again. The second press puts the layer back for the steps that follow.
  await press(layer)
  await touch(['Birch'], ['Birch'])
  await press(layer)

  await tap('Menu')
  await press(page.getByRole('option', { name: 'Height' }))
  const strip = page.getByRole('slider', { name: 'Height' })
  const height = async () => Number(await strip.getAttribute('aria-valuenow'))
  const before = await height()
  // The place is measured after the strip has come to rest, as a box read on its way would send
  // the stroke beside it.
  const { y: top } = (await (await still(strip)).boundingBox())!
  await stroke(
    page,
    [
      { x, y: top + 40 },
      { x: x + 50, y: top + 40 },
    ],
    500,
  )
  // The stroke of 50 pixels to the right must raise the height, but by less than 2. The exact
  // amount is left open, so the buttons are measured from wherever the drag ended.
  expect(await height()).toBeGreaterThan(before)
  expect(await height()).toBeLessThan(before + 2)
  const dragged = await height()
  await tap('More')
  // More adds 1 and Less takes it away again. Six decimals allow for the rounding of fractions
  // that a drag leaves behind.
  expect(await height()).toBeCloseTo(dragged + 1, 6)
  await tap('Less')
  expect(await height()).toBeCloseTo(dragged, 6)

  await tap('Clear')
  await expect(page.getByRole('button', { name: 'Commit' })).toBeVisible()
  await tap('Cancel')
  await touch(['Ash', 'Birch', 'Cedar'], ['Ash', 'Birch', 'Cedar'])
})

test('a length, a text and a path are drawn into a scene, and the text is kept', async ({
  app,
  context,
  viewport,
}) => {
  const page = await openScript(context, 'sceneTools.tsx')
  // The scene has to exist before the app starts, since open() picks it by name from a list.
  await page.evaluate(() => sceneTools.makeStreet())
  await page.close()
  /** Opens the quarter. The middle of the screen shows Birch, and below it there is only ground. */
  const open = async () => {
    await app.tap('Scene View')
    await app.tap('Open Scene')
    await app.tap('Quarter')
    await expect(app.page.getByRole('progressbar')).toHaveCount(0)
    await expect(app.page.locator('[aria-busy]').first()).toHaveAttribute('aria-busy', 'false')
  }
  const touch = async (right: number, down: number) => {
    await app.settled()
    await app.page.touchscreen.tap(viewport!.width / 2 + right, viewport!.height / 2 + down)
  }
  await app.open()
  await agree(app)
  await open()

  await app.tap('Tools')
  await app.tap('Distance Measurement')
  const result = app.page.getByText(/^[\d.]+m$/)
  await touch(-80, 100)
  // One point has no length yet. The second lies 160 pixels to the right of it, and its text must
  // have two or more digits before the point and six after it.
  await expect(result).toHaveText('0m')
  await touch(80, 100)
  await expect(result).toHaveText(/^\d{2,}\.\d{6}m$/)
  const length = await result.innerText()
  await app.tap('Undo')
  await expect(result).toHaveText('0m')
  await app.tap('Redo')
  await expect(result).toHaveText(length)
  await app.tap('Cancel')
  await expect(result).toHaveCount(0)

  await app.tap('Mark')
  await app.tap('Create Text')
  await expect(app.control('Save')).toBeVisible()
  await touch(0, 100)
  await app.field().fill('A&B')
  await app.tap('Confirm')
  // The refused text leaves the input open, so the same field is filled again without another
  // touch on the ground.
  await expect(app.page.getByText('Invalid input, please input again')).toBeVisible()
  await app.field().fill('Gate 3')
  await app.tap('Confirm')
  await app.tap('Save')
  await app.says('Saved Successfully')
  await app.tap('Cancel')

  await app.tap('Tools')
  await app.tap('Select')
  await expect(app.control('Attribute')).toBeVisible()
  await touch(0, 0)
  await app.tap('Attribute')
  await expect(app.page.getByText('Birch').and(app.inReach)).toBeVisible()
  await back(app)
  await expect(app.control('Attribute')).toBeInViewport()
  await back(app)

  await app.tap('Tools')
  await app.tap('Path Analysis')
  await app.field('Choose starting point').fill('Ash')
  await app.press(app.page.getByRole('button', { name: /^Ash/ }))
  await app.field('Choose destination').fill('Cedar')
  await app.press(app.page.getByRole('button', { name: /^Cedar/ }))
  // Just the destination is refused. Ash stays as the starting point, and naming Birch is enough
  // to get a path.
  await app.says('too far from any road')
  await app.field('Choose destination').fill('Birch')
  await app.press(app.page.getByRole('button', { name: /^Birch/ }))
  await expect(app.control('Tools')).toBeVisible()
  // The camera flies until the path lies across the middle.
  const column = Array.from({ length: 300 }, (_, n) => ({ x: viewport!.width / 2, y: 250 + n }))
  await expect.poll(() => colorsAt(app.page, column)).toContain('30 111 255')
  await app.picture('path')

  await app.restart()
  await open()
  await app.picture('mark')
  await touch(0, 0)
  // Waiting until Tools is gone keeps the two touches apart: the second is sent once the first has
  // had its effect.
  await expect(app.control('Tools')).toHaveCount(0)
  await touch(0, 0)
  await app.tap('Attribute')
  await expect(app.page.getByText('Birch').and(app.inReach)).toBeVisible()
  const folder = 'Quorvi/User/Customer/Data/Scene/Quarter/Quarter/scene.xml'
  // The picture shows that the text is drawn, and this shows that it is in the scene's own file.
  expect(String(await app.files.read(folder))).toContain('Gate 3')
})
