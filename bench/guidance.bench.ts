/*
 * Compares the time of a frame while dragging a map of 10,000 regions, first free and then with
 * guidance running. Guidance is started and stopped around its own drag, so that the next free
 * drag runs without it.
 */
import { expect } from '@playwright/test'
import { openScript } from '../journeys/fixtures/openScript'
import type { GuidedPage } from './guidancePage'
import { note, test } from './measure'
import type { ViewPage } from './viewPage'

declare const page: ViewPage
declare const guided: GuidedPage

test('a map under guidance', async ({ context }) => {
  const tab = await openScript(context, '../../bench/guidancePage.tsx')
  await tab.evaluate(async () => {
    await page.open()
    await page.fill('Regions', 'regions', 10_000)
    await page.pan('Regions')
  })
  const frames = { free: 0, guided: 0 }
  // In turn, so that both have the same machine.
  for (let turn = 0; turn < 5; turn++) {
    frames.free += await tab.evaluate(() => page.drag())
    frames.guided += await tab.evaluate(async () => {
      await guided.start()
      const frame = await page.drag()
      guided.stop()
      return frame
    })
  }
  note('a frame while panning, without guidance (ms)', frames.free / 5)
  note('a frame while panning, under guidance (ms)', frames.guided / 5)
  // Less time is better, so a free frame of 9 ms allows at most 10 ms under guidance.
  expect(frames.free / frames.guided).toBeGreaterThanOrEqual(0.9)
})
