/*
 * Compares how long one more point takes in a survey of a hundred points and in one of a hundred
 * thousand; the larger may need at most three times as long.
 */
import { expect } from '@playwright/test'
import { openScript } from '../journeys/fixtures/openScript'
import type { CollectPage } from './collectPage'
import { note, test } from './measure'

declare const page: CollectPage

/**
 * Sorts the list it is given in place. Of the 15 times per survey it takes the eighth.
 */
const middle = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]

test('the next point of a hundred and of a hundred thousand', async ({ context }) => {
  const tab = await openScript(context, '../../bench/collectPage.ts')
  const sizes = { Hundred: 100, HundredThousand: 100_000 } as const
  const names = ['Hundred', 'HundredThousand'] as const
  await tab.evaluate(() => page.open())
  for (const name of names)
    await tab.evaluate(([which, count]) => page.begin(which, count), [name, sizes[name]] as const)
  const taken = { Hundred: [] as number[], HundredThousand: [] as number[] }
  // Side by side, so that both have the same machine.
  for (let turn = 0; turn < 3; turn++)
    for (const name of names) {
      // Needed at every switch, as collect() adds to the survey that was shown last. Its waiting
      // is not in the times.
      await tab.evaluate((which) => page.show(which), name)
      for (let point = 0; point < 5; point++) taken[name].push(await tab.evaluate(() => page.collect()))
    }
  note('next point stored and drawn, after 100 (ms)', middle(taken.Hundred))
  note('next point stored and drawn, after 100,000 (ms)', middle(taken.HundredThousand))
  expect(middle(taken.HundredThousand)).toBeLessThanOrEqual(3 * middle(taken.Hundred))
})
