import { expect, test } from '@playwright/test'
import { openScript } from './fixtures/openScript'
import type { Cards } from './pages/cards'

declare const cards: Cards

test('a page that still moves out has ended before the next one begins', async ({ context }) => {
  const page = await openScript(context, 'cards.tsx')
  await expect(page.getByText('Home')).toBeVisible()
  const events = await page.evaluate(async () => {
    const until = async (isSo: () => unknown) => {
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
