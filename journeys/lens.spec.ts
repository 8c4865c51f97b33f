/*
 * Opens the lens page with two kinds of phone and checks that the middle of the camera's picture
 * becomes the right coordinates. The place is set first, then the phone is tilted and turned, and
 * lens.middle() is read after each stance.
 */
import { expect, test } from '@playwright/test'
import { openScript } from './fixtures/openScript'
import { bringPlainPhone, bringTrackingPhone, downTo, stand } from './fixtures/phones'
import type { Lens } from './pages/lens'

declare const lens: Lens

for (const [kind, bring] of [
  ['tracked', bringTrackingPhone],
  ['sensors', bringPlainPhone],
] as const)
  test(`what a finger points at in the camera's picture is a place on the map: ${kind}`, async ({
    context,
  }) => {
    await bring(context)
    const page = await openScript(context, 'lens.tsx')
    await page.mouse.click(1, 1)
    await page.evaluate(() => lens.open())
    await expect.poll(() => page.evaluate(() => lens.told)).toMatchObject([{ kind }])

    // Whoever fixes the place looks south.
    await page.evaluate(() => lens.fix(10, 50))
    const places: number[][] = []
    for (const stance of [{ down: downTo(1.5) }, { down: downTo(2.5) }, { down: downTo(2.5), right: 90 }]) {
      await stand(page, stance)
      places.push(await page.evaluate(() => lens.middle()))
    }
    const [near, far, west] = places as [number[], number[], number[]]
    const length = await page.evaluate((line) => lens.metres(line), [near, far])
    expect(Math.abs(length - 1)).toBeLessThan(0.02)
    expect(far[1]).toBeLessThan(near[1]!)
    // A quarter turn right from south faces west. At latitude 50, 0.00003 degrees of longitude are
    // about 2.1 m, so a point 2.5 m away lies beyond 9.99997, while its latitude stays the same.
    expect([west[0]! < 9.99997, west[1]!.toFixed(6)]).toEqual([true, '50.000000'])

    await page.evaluate(() => lens.openCamera().catch(() => undefined))
    expect(await page.evaluate(() => lens.told.at(-1))).toMatchObject({ fault: 'ar_ended' })
  })
