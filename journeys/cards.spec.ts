/*
 * These tests drive the stack of pages that `cards.tsx` exposes as the global `cards`, calling it
 * inside the browser through `evaluate`. They judge it by the order of its `events` and by what
 * stays on screen. Calls to `back()` and strokes from the left edge are expected to lead to the
 * same result.
 */
import { expect, test } from '@playwright/test'
import { openScript } from './fixtures/openScript'
import { stroke } from './fixtures/stroke'
import type { Cards } from './pages/cards'

declare const cards: Cards

test('a page that still moves out has ended before the next one begins', async ({ context }) => {
  const page = await openScript(context, 'cards.tsx')
  await expect(page.getByText('Home')).toBeVisible()
  const events = await page.evaluate(async () => {
    const until = async (isSo: () => unknown) => {
      // Looks once a frame inside the page, so `Next map` is opened while `.leaves` is still
      // there. A round trip to the test could come too late.
      while (!isSo()) await new Promise(requestAnimationFrame)
    }
    cards.open('Last map')
    await until(() => cards.events.includes('Last map begins'))
    cards.back()
    await until(() => document.querySelector('.leaves'))
    cards.open('Next map')
    await until(() => cards.events.includes('Next map begins'))
    return cards.events
  })
  expect(events).toEqual(['Home begins', 'Last map begins', 'Last map ends', 'Next map begins'])
})

test('a swipe from the edge leaves a page as the back key does: one that asks first comes back', async ({
  context,
}) => {
  const page = await openScript(context, 'cards.tsx')
  const swipe = async (y = 400) => {
    await page.evaluate(() => Promise.all(document.getAnimations().map(({ finished }) => finished)))
    await stroke(page, [
      { x: 5, y },
      { x: 350, y },
    ])
  }
  await page.evaluate(() => cards.open('Last map'))
  await expect(page.getByText('Last map')).toBeInViewport()
  await page.evaluate(() => cards.open('Form'))
  await expect(page.getByText('Form')).toBeInViewport()
  // There a finger drags something else.
  for (const y of [100, 200, 300]) await swipe(y)
  expect(await page.evaluate(() => cards.events)).not.toContain('Form asks')
  // At the default height of 400 the stroke reaches the page itself: the form asks, and stays.
  await swipe()
  await expect(page.getByText('Form')).toBeInViewport({ ratio: 1 })
  expect(await page.evaluate(() => cards.events)).toContain('Form asks')
  // Having asked once, the form now goes.
  await page.evaluate(() => cards.back())
  await expect(page.getByText('Form')).toHaveCount(0)
  await swipe()
  await expect(page.getByText('Last map')).toHaveCount(0)
  expect(await page.evaluate(() => cards.end())).toBe(true)
})
