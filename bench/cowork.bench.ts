/*
 * Pans a map of 10,000 regions with and without fifty moving members and compares the time of a
 * frame. The tab carries two objects, `page` for the map and `cowork` for the members, who are
 * cleared away after each turn.
 */
import { expect } from '@playwright/test'
import { openScript } from '../journeys/fixtures/openScript'
import type { CoworkPage } from './coworkPage'
import { note, test } from './measure'
import type { ViewPage } from './viewPage'

declare const page: ViewPage
declare const cowork: CoworkPage

test('a map with fifty members who move', async ({ context }) => {
  const tab = await openScript(context, '../../bench/coworkPage.ts')
  await tab.evaluate(async () => {
    await page.open()
    await page.fill('Regions', 'regions', 10_000)
    await page.pan('Regions')
  })
  const frames = { alone: 0, together: 0 }
  // In turn, so that both have the same machine.
  for (let turn = 0; turn < 5; turn++) {
    frames.alone += await tab.evaluate(() => page.drag())
    frames.together += await tab.evaluate(async () => {
      await cowork.start(1000)
      const frame = await page.drag()
      await cowork.stop()
      return frame
    })
  }
  note('a frame while panning, alone (ms)', frames.alone / 5)
  note('a frame while panning, with 50 members who move (ms)', frames.together / 5)
  // At 0.9 a frame with members may take about 1.11 times as long as one without.
  expect(frames.alone / frames.together).toBeGreaterThanOrEqual(0.9)
})
