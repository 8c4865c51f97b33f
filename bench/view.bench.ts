/*
 * Runs the measurements of `viewPage.ts` in a browser tab and holds them against limits. Each test
 * loads the page, opens the map, fills its own datasource and only then measures. Limits are
 * ratios to a lighter case measured in the same tab, so they don't hang on the speed of the
 * machine; only the offset of the dragged vertex has a fixed bound.
 */
import { expect } from '@playwright/test'
import { openScript } from '../journeys/fixtures/openScript'
import { note, test } from './measure'
import type { ViewPage } from './viewPage'

declare const page: ViewPage

/**
 * Sorts the given array in place. Nine values yield the fifth; an even number yields the upper of
 * the two in the middle.
 */
const middle = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]

test('a million points', async ({ context }) => {
  const tab = await openScript(context, '../../bench/viewPage.ts')
  await tab.evaluate(async () => {
    await page.open()
    await page.fill('Thousand', 'points', 1000)
    await page.fill('Million', 'points', 1_000_000)
  })
  const names = ['Thousand', 'Million'] as const
  const up = { Thousand: [] as number[], Million: [] as number[] }
  const thrown = { Thousand: [] as number[], Million: [] as number[] }
  // Side by side, so that both have the same machine.
  for (let turn = 0; turn < 9; turn++)
    for (const name of names) {
      up[name].push(await tab.evaluate((which) => page.comeUp(which), name))
      thrown[name].push(await tab.evaluate((which) => page.throwAside(which), name))
    }
  note('map with 1,000 points comes up (ms)', middle(up.Thousand))
  note('map with 1,000,000 points comes up (ms)', middle(up.Million))
  note('1,000 points, thrown a screen aside (ms)', middle(thrown.Thousand))
  note('1,000,000 points, thrown a screen aside (ms)', middle(thrown.Million))
  // This closes the datasource halfway through, so it comes after the turns that work with it.
  const saved = await tab.evaluate(() => page.openSaved('Million'))
  note('saved map of 1,000,000 points, its data open (ms)', saved.open)
  note('saved map of 1,000,000 points, its data closed (ms)', saved.closed)
  // If a thousand points take 40 ms, a million may take 120 ms.
  expect(middle(up.Million)).toBeLessThanOrEqual(3 * middle(up.Thousand))
  expect(middle(thrown.Million)).toBeLessThanOrEqual(3 * middle(thrown.Thousand))
})

test('ten thousand regions', async ({ context }) => {
  const tab = await openScript(context, '../../bench/viewPage.ts')
  await tab.evaluate(async () => {
    await page.open()
    await page.fill('Regions', 'regions', 10_000)
  })
  // Without a name the map gets no layer of data, which gives the baseline for the frame time.
  const empty = await tab.evaluate(() => page.pan())
  const full = await tab.evaluate(() => page.pan('Regions'))
  note('a frame while panning, empty map (ms)', empty)
  note('a frame while panning, 10,000 regions (ms)', full)
  expect(full).toBeLessThanOrEqual(2 * empty)
})

test('twenty moving plot symbols', async ({ context }) => {
  const tab = await openScript(context, '../../bench/viewPage.ts')
  await tab.evaluate(async () => {
    await page.open()
    await page.fill('Regions', 'regions', 10_000)
  })
  const { standing, moving } = await tab.evaluate(() => page.panPlots('Regions'))
  note('a frame over 10,000 regions, 20 plot symbols stand (ms)', standing)
  note('a frame over 10,000 regions, 20 plot symbols move (ms)', moving)
  expect(moving).toBeLessThanOrEqual(1.2 * standing)
})

test('a vertex of a region of 5,000', async ({ context }) => {
  const tab = await openScript(context, '../../bench/viewPage.ts')
  await tab.evaluate(async () => {
    await page.open()
    // This only prepares the dataset with one ordinary region; `dragVertex` adds the one with
    // 5,000 corners itself.
    await page.fill('Large', 'regions', 1)
  })
  const empty = await tab.evaluate(() => page.pan())
  const drag = await tab.evaluate(() => page.dragVertex())
  note('a frame while dragging a vertex of 5,000 (ms)', drag.frame)
  expect(drag.frame).toBeLessThanOrEqual(2 * empty)
  expect(drag.off).toBeLessThan(1)
})
