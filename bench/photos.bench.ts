import { expect } from '@playwright/test'
import { openScript } from '../journeys/fixtures/openScript'
import { note, test } from './measure'
import type { PhotosPage } from './photosPage'

declare const page: PhotosPage

const middle = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!

test('a map with ten photos and with a thousand', async ({ context }) => {
  const tab = await openScript(context, '../../bench/photosPage.ts')
  await tab.evaluate(() => page.open())
  const sizes = { Ten: 10, Thousand: 1000 } as const
  const names = ['Ten', 'Thousand'] as const
  const taken = { Ten: [] as number[], Thousand: [] as number[] }
  const show = (name: string) => tab.evaluate((which) => page.show(which), name)
  for (const name of names) {
    await tab.evaluate(([which, count]) => page.make(which, count), [name, sizes[name]] as const)
    // Once, the small pictures have to be made.
    note(`map with ${sizes[name]} photos comes up, first time (ms)`, await show(name))
  }
  // Side by side, so that both have the same machine.
  for (let turn = 0; turn < 7; turn++) for (const name of names) taken[name].push(await show(name))
  note('map with 10 photos comes up (ms)', middle(taken.Ten))
  note('map with 1000 photos comes up (ms)', middle(taken.Thousand))
  expect(middle(taken.Thousand)).toBeLessThanOrEqual(1.5 * middle(taken.Ten))
})
