/*
 * Opens the same map with ten photos and then with a thousand, and checks that its first picture
 * comes hardly later with more. Photos are taken in a tab of their own, between runs of the app,
 * and stay for the next round. Each opening is watched twice at once, for the first picture of the
 * map and for the pictures of all photos shown.
 */
import { expect } from '@playwright/test'
import { openScript } from '../journeys/fixtures/openScript'
import { test as base } from '../journeys/fixtures/siteMap'
import { note } from './measure'
import type { PhotosPage } from './photosPage'
import { type Watch, watchMap } from './watchMap'

declare const page: PhotosPage
declare const watch: Watch

const test = base.extend({
  context: async ({ context }, use) => {
    await context.addInitScript(watchMap)
    await use(context)
  },
})

const middle = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!

/** Milliseconds from the next touch until the map shows photos, all with their pictures. */
const untilPictured = () =>
  new Promise<number>((resolve) => {
    // The whole function is sent to the page as text, so it can use nothing from this module. The
    // name hides the global watch here.
    const watch = ({ timeStamp }: Event) => {
      const look = () => {
        const signs = [
          ...document.querySelectorAll<HTMLElement>('[role="application"] button > :first-child'),
        ]
        // An empty list passes every test, so without the count the wait would end before any
        // photo shows.
        const isPictured =
          signs.length > 0 && signs.every(({ style }) => style.backgroundImage.startsWith('url'))
        // The event's time and performance.now() count from the same origin, so their difference
        // is the time since the touch.
        if (isPictured) resolve(performance.now() - timeStamp)
        else requestAnimationFrame(look)
      }
      look()
    }
    // Capturing on the window hears the touch before any handler of the app could stop it.
    addEventListener('pointerdown', watch, { once: true, capture: true })
  })

test('a map with ten photos and with a thousand', async ({ app, map, context }) => {
  await map.make({ withBaseMap: false })
  // The first map makes the account's marks.
  await app.tap('Mark')
  // Leaving sooner could close the page before the marks are made.
  await expect(app.page.getByText('Mark › My Marks')).toBeVisible()
  const taken = new Map<number, number>()
  let last = 0
  for (const count of [10, 1000]) {
    await app.page.close()
    const tab = await openScript(context, '../../bench/photosPage.ts')
    // Adds to what is there: first from 0 to 10, then from 10 to 1000.
    await tab.evaluate(([from, to]) => page.take(from, to), [last, count] as const)
    await tab.close()
    last = count
    const times: number[] = []
    const maps: number[] = []
    for (let turn = 0; turn < 6; turn++) {
      await app.open()
      await expect(app.control('Map View')).toBeVisible()
      await app.page.waitForTimeout(1000)
      const seen = app.page.evaluate(() => watch.firstPicture())
      // Both watchers must be listening before the tap, so neither is awaited until after it.
      const pictured = app.page.evaluate(untilPictured)
      await app.tap('Map View')
      maps.push(await seen)
      times.push(await pictured)
      // The last turn leaves its page open, because the next count begins by closing it.
      if (turn < 5) await app.page.close()
    }
    taken.set(count, middle(maps))
    note(`map with ${count} photos opens (ms)`, taken.get(count)!)
    // The first time the small pictures have to be made.
    note(`all photos in view of ${count}, first time (ms)`, times.shift()!)
    note(`all photos in view of ${count} (ms)`, middle(times))
  }
  // If ten photos open in 400 ms, a thousand may take 600 ms.
  expect(taken.get(1000)).toBeLessThanOrEqual(1.5 * taken.get(10)!)
})
