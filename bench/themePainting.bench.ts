/*
 * Compares how fast maps with plain points, heat, labels and pies come up, and how long the page
 * stands still under labels. The datasets are filled once in a browser context kept on disk; then
 * the themes take turns, and the middle of seven turns is noted. Graphs are timed apart, and only
 * the slowest form counts.
 */
import { expect } from '@playwright/test'
import { openOnDisk } from '../journeys/fixtures/openOnDisk'
import { openScript } from '../journeys/fixtures/openScript'
import { note, test } from './measure'
import type { ThemePaintingPage } from './themePaintingPage'

declare const page: ThemePaintingPage

/**
 * Sorts in place and takes index 3 of the seven values, so one slow turn doesn't move the figure.
 */
const middle = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!

test('labels, graphs and heat', async ({ launchOptions }, testInfo) => {
  const context = await openOnDisk(launchOptions, testInfo)
  const tab = await openScript(context, '../../bench/themePaintingPage.ts')
  await tab.evaluate(async () => {
    await page.open()
    await page.fill('Some', 100_000)
    await page.fill('Named', 130_000)
    await page.fill('Million', 1_000_000)
    await page.fill('Counted', 1000, true)
  })
  const cases = [
    ['Some', 'plain'],
    ['Million', 'heat'],
    ['Named', 'label'],
    ['Counted', 'pies'],
  ] as const
  // Keyed by the theme names in `cases`, so a new theme there needs a list here, or the types
  // don't agree.
  const shown: Record<(typeof cases)[number][1], number[]> = { plain: [], heat: [], label: [], pies: [] }
  const frozen: number[] = []
  // Side by side, so that all have the same machine.
  for (let turn = 0; turn < 7; turn++)
    for (const [dataset, theme] of cases) {
      const taken = await tab.evaluate((names) => page.comeUp(...names), [dataset, theme] as const)
      shown[theme].push(taken.shown)
      // Standing still is kept for labels only; the other themes give just their time to come up.
      if (theme === 'label') frozen.push(taken.frozen)
    }
  const graphs = await tab.evaluate(() => page.graphs())
  await context.close()
  // Keeps the pair of name and time with the largest time; of equal ones the earlier stays.
  const slowest = graphs.reduce((most, each) => (each[1] > most[1] ? each : most))
  note('map with 100,000 points comes up (ms)', middle(shown.plain))
  note('heat map of 1,000,000 points comes up (ms)', middle(shown.heat))
  note('130,000 labels come up (ms)', middle(shown.label))
  note('130,000 labels, the page stands still (ms)', middle(frozen))
  note('1,000 pies with depth come up (ms)', middle(shown.pies))
  note(`1,000 graphs of the slowest form, ${slowest[0]} (ms)`, slowest[1])
  // Measured against the plain map, so the limit moves with the machine: 200 ms plain allow 800 ms
  // for heat. The two limits below are fixed times.
  expect(middle(shown.heat)).toBeLessThanOrEqual(4 * middle(shown.plain))
  expect(middle(frozen)).toBeLessThan(100)
  expect(slowest[1]).toBeLessThan(100)
})
