/*
 * Fills one tab with seven sets of objects in turn and views each from two far scales. Nine timed
 * rounds give the speed, then one check gives the share of ink that is missing. The tab lives
 * through the whole list, so what one entry leaves there is still there for the next.
 */
import { expect } from '@playwright/test'
import { openOnDisk } from '../journeys/fixtures/openOnDisk'
import { openScript } from '../journeys/fixtures/openScript'
import type { FarViewsPage, Kind } from '../journeys/pages/farViews'
import { note, test } from './measure'

declare const farViews: FarViewsPage

const views: [kind: Kind, isThemed?: boolean][] = [
  ['even points'],
  ['clustered points'],
  ['streets'],
  ['winding roads'],
  ['parcels'],
  ['houses'],
  ['houses', true],
]

test('100,000 objects from far', async ({ launchOptions }, testInfo) => {
  const context = await openOnDisk(launchOptions, testInfo)
  const tab = await openScript(context, 'farViews.ts')
  await tab.evaluate(() => farViews.open())
  for (const [kind, isThemed = false] of views) {
    // Themed houses reuse the fill of the entry before, so they must come right after the plain
    // ones.
    if (!isThemed) await tab.evaluate((which) => farViews.fill(which), kind)
    for (const scale of [550_000, 1_500_000]) {
      const times: number[] = []
      for (let turn = 0; turn < 9; turn++)
        times.push(await tab.evaluate((view) => farViews.comeUp(...view), [kind, scale, isThemed] as const))
      const view = [kind, scale, { isThemed }] as const
      const { missing } = await tab.evaluate((terms) => farViews.astray(...terms), view)
      const name = `100,000 ${isThemed ? 'themed ' : ''}${kind}, 1:${scale.toLocaleString('en')}`
      // The fifth of nine sorted times is the median.
      note(`${name} (ms)`, times.sort((a, b) => a - b)[4]!)
      note(`${name}: missing ink (%)`, 100 * missing)
      // Soft, so a failure here still lets the remaining views be measured.
      expect.soft(missing).toBeLessThan(kind.endsWith('points') ? 0.05 : 0.15)
    }
  }
  await context.close()
})
