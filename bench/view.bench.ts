import { expect } from '@playwright/test'
import { openScript } from '../journeys/fixtures/openScript'
import { note, test } from './measure'
import type { ViewPage } from './viewPage'

declare const page: ViewPage

const middle = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]

test('a million points', async ({ context }) => {
  const tab = await openScript(context, '../../bench/viewPage.ts')
  await tab.evaluate(async () => {
    await page.open()
    await page.fill('Thousand', 'points', 1000)
    await page.fill('Million', 'points', 1_000_000)
  })
  const taken = { Thousand: [] as number[], Million: [] as number[] }
  const settled = { Thousand: [] as number[], Million: [] as number[] }
  // The first map of each also opens files; side by side, so that both have the same machine.
  for (let turn = 0; turn < 5; turn++)
    for (const name of ['Thousand', 'Million'] as const) {
      taken[name].push(await tab.evaluate((which) => page.comeUp(which), name))
      settled[name].push((await tab.evaluate((which) => page.pan(which), name)).settled)
    }
  const figures = [taken.Thousand, taken.Million, settled.Thousand, settled.Million].map(middle)
  note('map with 1,000 points comes up (ms)', figures[0])
  note('map with 1,000,000 points comes up (ms)', figures[1])
  note('1,000 points whole after a pan (ms)', figures[2])
  note('1,000,000 points whole after a pan (ms)', figures[3])
  expect(figures[1]).toBeLessThanOrEqual(3 * figures[0])
  expect(figures[3]).toBeLessThanOrEqual(3 * figures[2])
})

test('ten thousand regions', async ({ context }) => {
  const tab = await openScript(context, '../../bench/viewPage.ts')
  await tab.evaluate(async () => {
    await page.open()
    await page.fill('Regions', 'regions', 10_000)
  })
  const empty = (await tab.evaluate(() => page.pan())).frames
  const full = (await tab.evaluate(() => page.pan('Regions'))).frames
  note('milliseconds for a frame, empty map', 1000 / empty)
  note('milliseconds for a frame, 10,000 regions', 1000 / full)
  expect(full).toBeGreaterThanOrEqual(empty / 2)
})
