/*
 * Times the app's own map screen with a watcher that is put into every page before its scripts.
 * One test opens a map while other hosts stay silent, the other slides in a tool's panel and pans
 * with and without tools. Watching starts before the tap that it measures, and its promise is
 * awaited after it.
 */
import { expect } from '@playwright/test'
import { test as base } from '../journeys/fixtures/siteMap'
import { note } from './measure'
import type { Watch } from './watchMap'
import { watchMap } from './watchMap'

declare const watch: Watch

const test = base.extend({
  context: async ({ context }, use) => {
    await context.addInitScript(watchMap)
    await use(context)
  },
})
/**
 * Sorts the given array in place, so the order of the turns is lost.
 */
const middle = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!

test('a map whose online maps never answer', async ({ app, map, context }) => {
  // The handler neither answers nor aborts, so requests to other hosts stay pending. Those to
  // localhost do not match and go through.
  await context.route(
    (url) => url.hostname !== 'localhost',
    () => {},
  )
  await map.make()
  const times: number[] = []
  for (let turn = 0; turn < 7; turn++) {
    await app.restart()
    await expect(app.control('Map View')).toBeVisible()
    await app.page.waitForTimeout(1000)
    // Not awaited here: it ends with a picture that the tap below brings about, so waiting first
    // would never end.
    const seen = app.page.evaluate(() => watch.firstPicture())
    await app.tap('Map View')
    times.push(await seen)
  }
  note("tap on a tile until the map's first picture (ms)", middle(times))
})

test('tools over a map', async ({ app, map }) => {
  await map.make({ wells: 10_000, withBaseMap: false })
  const button = (name: string) => app.page.getByRole('toolbar').getByRole('button', { name, exact: true })
  const starts: number[] = []
  const frames: number[] = []
  for (let turn = 0; turn < 9; turn++) {
    const slide = app.page.evaluate(() => watch.slide())
    await app.tap('Start')
    const { tap, longest } = await slide
    starts.push(tap)
    frames.push(longest)
    // Closes the tool, so that the next turn can start it again.
    await button('Cancel').tap()
    await app.page.waitForTimeout(500)
  }
  note('tap on a tool until its panel slides in, filled (ms)', middle(starts))
  note('longest frame while a panel slides in (ms)', middle(frames))

  // The array awaits its three pans one after another, so they never overlap.
  const pan = async () => middle([await still(), await still(), await still()])
  const still = () => app.page.evaluate(() => watch.pan())
  const alone = await pan()
  await app.tap('Tools')
  await app.tap('Distance Measurement')
  await expect(button('Cancel')).toBeVisible()
  // Three touches on a slanted line, at (-200, -100), (0, 0) and (200, 100), give the tool
  // something to measure while the map pans.
  for (const right of [-200, 0, 200]) {
    await map.touch(right, right / 2)
    await app.page.waitForTimeout(400)
  }
  const measuring = await pan()
  // Measuring must end first, or selecting would be timed with it.
  await button('Cancel').tap()
  await app.tap('Tools')
  await app.tap('Select')
  await expect(button('Cancel')).toBeVisible()
  const selecting = await pan()
  note('a frame while panning, no tool (ms)', alone)
  note('a frame while panning, measuring (ms)', measuring)
  note('a frame while panning, selecting (ms)', selecting)
  // If a frame takes 8 ms alone, the slower tool may take 10 ms.
  expect(Math.max(measuring, selecting)).toBeLessThanOrEqual(1.25 * alone)
})
