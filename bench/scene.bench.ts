/*
 * Measures how fast a scene with 10,000 houses opens, draws, answers touches and flies, and what
 * memory it leaves behind. The work is done by `city` and `scene` in the page; this side calls
 * them and notes the figures. The ground alone is drawn first as the yardstick for the houses. The
 * limits come last and are soft, so one that is missed doesn't hide the others.
 */
import { expect, type Page } from '@playwright/test'
import { openScript } from '../journeys/fixtures/openScript'
import type { ScenePage } from '../journeys/pages/scene'
import { note, processorTime, test } from './measure'
import type { CityPage } from './scenePage'

declare const city: CityPage
declare const scene: ScenePage

/**
 * Sorts the list in place. Of seven values it takes the one at index 3; the lists here have odd
 * lengths, so there is a true middle.
 */
const middle = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!

/** Megabytes that scripts hold after everything unused was cleared away. */
async function memory(page: Page): Promise<number> {
  const session = await page.context().newCDPSession(page)
  await session.send('HeapProfiler.collectGarbage')
  const { usedSize, backingStorageSize } = await session.send('Runtime.getHeapUsage')
  await session.detach()
  return (usedSize + backingStorageSize) / 1e6
}

test('a scene with 10,000 houses', async ({ context }) => {
  const page = await openScript(context, '../../bench/scenePage.ts')
  await page.evaluate(() => scene.open())
  await page.evaluate(() => city.make())
  const open = (name: string) => page.evaluate((which) => city.show(which), name)
  const pictures = 20
  const drawing = async () => {
    const before = await processorTime(context)
    await page.evaluate((count) => city.draw(count), pictures)
    // Spreads the time over the pictures and turns seconds into milliseconds: 0.4 more for 20
    // pictures is 20 for each.
    return ((await processorTime(context)) - before) * (1000 / pictures)
  }
  await open('Ground')
  const plain = await drawing()
  const taken: number[] = []
  for (let turn = 0; turn < 3; turn++) {
    // Without this the second and third turn would start from a scene that is already open.
    await page.evaluate(() => scene.OScene.closeWorkspace())
    taken.push(await open('City'))
  }
  note('10,000 houses stand (ms)', middle(taken))
  const built = await drawing()
  note('processor time for a picture of the ground (ms)', plain)
  note('processor time for a picture with 10,000 houses (ms)', built)
  const touches: number[] = []
  // Another house on each turn, from 2045 to 2051.
  for (let turn = 0; turn < 7; turn++) touches.push(await page.evaluate((n) => city.touch(2045 + n), turn))
  note('a touch tells what is there (ms)', middle(touches))

  const full = await memory(page)
  // Memory is read only after both workspace and scene are closed, so what remains is what leaving
  // didn't release.
  const leave = async () => {
    await page.evaluate(() => scene.OScene.closeWorkspace())
    await page.evaluate(() => scene.close())
    return memory(page)
  }
  // The first time, the library itself comes too and stays.
  const first = await leave()
  await page.evaluate(() => scene.open())
  await open('City')
  const left = await leave()
  note('memory of scripts with 10,000 houses (MB)', full)
  note('memory of scripts after leaving (MB)', left)
  await page.evaluate(() => scene.open())
  await open('City')
  note('pictures a second in flight over 10,000 houses', await page.evaluate(() => city.fly()))

  expect.soft(middle(taken)).toBeLessThan(10_000)
  expect.soft(middle(touches)).toBeLessThan(300)
  expect.soft(built).toBeLessThan(2 * plain)
  // Compares the second leaving with the first, so memory that stays once is allowed, but growth
  // of 5 percent or more on a further visit is not.
  expect.soft(left).toBeLessThan(1.05 * first)
})
