import { expect, test } from '@playwright/test'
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
  const towers = { Ash: x - 157, Birch: x, Cedar: x + 165 }
  /** Touches them in this order, and hears of as many as are wanted. */
  const touch = async (names: readonly (keyof typeof towers)[], wanted: readonly string[]) => {
    await page.evaluate(() => sceneTools.touched.splice(0))
    for (const name of names) {
      // Two quick taps would be one that zooms.
      await page.waitForTimeout(350)
      await page.touchscreen.tap(towers[name], y)
    }
    await expect.poll(() => page.evaluate(() => sceneTools.touched)).toEqual(wanted)
  }
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).tap()

  await tap('Box Clip')
  await stroke(page, [
    { x: x - 60, y: y - 60 },
    { x: x + 60, y: y + 60 },
  ])
  await tap('Commit')
  await expect(page.getByRole('button', { name: 'Clip inner' })).toBeVisible()
  await touch(['Ash', 'Cedar', 'Birch'], ['Birch'])
  await tap('Clip inner')
  await touch(['Birch', 'Ash', 'Cedar'], ['Ash', 'Cedar'])

  await tap('Layers')
  await page.getByRole('checkbox', { name: 'Towers' }).tap()
  await touch(['Birch'], ['Birch'])
  await page.getByRole('checkbox', { name: 'Towers' }).tap()

  await tap('Menu')
  await page.getByRole('option', { name: 'Height' }).tap()
  const strip = page.getByRole('slider', { name: 'Height' })
  const height = async () => Number(await strip.getAttribute('aria-valuenow'))
  const before = await height()
  const { y: top } = (await strip.boundingBox())!
  await stroke(
    page,
    [
      { x, y: top + 40 },
      { x: x + 50, y: top + 40 },
    ],
    500,
  )
  expect(await height()).toBeGreaterThan(before)
  expect(await height()).toBeLessThan(before + 2)

  await tap('Clear')
  await expect(page.getByRole('button', { name: 'Commit' })).toBeVisible()
  await tap('Cancel')
  await touch(['Ash', 'Birch', 'Cedar'], ['Ash', 'Birch', 'Cedar'])
})
