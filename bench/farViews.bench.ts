import { expect } from '@playwright/test'
import { openOnDisk } from '../journeys/fixtures/openOnDisk'
import { openScript } from '../journeys/fixtures/openScript'
import type { FarViewsPage, Kind } from '../journeys/pages/farViews'
import { note, test } from './measure'

declare const farViews: FarViewsPage

const kinds: Kind[] = ['even points', 'clustered points', 'streets', 'winding roads', 'parcels', 'houses']

test('100,000 objects from far', async ({ launchOptions }, testInfo) => {
  const context = await openOnDisk(launchOptions, testInfo)
  const tab = await openScript(context, 'farViews.ts')
  await tab.evaluate(() => farViews.open())
  for (const kind of kinds) {
    await tab.evaluate((which) => farViews.fill(which), kind)
    for (const scale of [550_000, 1_500_000]) {
      const times: number[] = []
      for (let turn = 0; turn < 9; turn++)
        times.push(await tab.evaluate((view) => farViews.comeUp(...view), [kind, scale] as const))
      const { missing } = await tab.evaluate((view) => farViews.astray(...view), [kind, scale] as const)
      const name = `100,000 ${kind}, 1:${scale.toLocaleString('en')}`
      note(`${name} (ms)`, times.sort((a, b) => a - b)[4]!)
      note(`${name}: missing ink (%)`, 100 * missing)
      expect.soft(missing).toBeLessThan(kind.endsWith('points') ? 0.05 : 0.15)
    }
  }
  await context.close()
})
