/*
 * Opens chat pages in the browser and checks how they scroll, answer a held finger and treat a
 * group one has left. The tests prepare an account through the page's `chat` object, with messages
 * where needed, before they open a screen by its name.
 */
import { type BrowserContext, expect, type Page, test } from '@playwright/test'
import { openScript } from './fixtures/openScript'
import type { ChatPages } from './pages/chat'

declare const chat: ChatPages

async function talkWithBo(context: BrowserContext, count: number): Promise<Page> {
  const page = await openScript(context, 'chat.tsx')
  await page.evaluate(async (messages) => {
    await chat.begin()
    chat.talk(messages)
    chat.open('Chat', { targetId: 'bo22' })
  }, count)
  return page
}

test('a conversation of 10,000 messages opens at its end, and nothing jumps on the way back', async ({
  context,
}) => {
  const page = await talkWithBo(context, 10_000)
  // Without `exact`, Message 1000 would also find Message 10000.
  const message = (number: number) => page.getByRole('log').getByText(`Message ${number}`, { exact: true })
  await expect(message(10_000)).toBeInViewport()

  const seen = await page.evaluate(async () => {
    const list = document.querySelector('[role="log"][tabindex]') as HTMLElement
    const frame = () => new Promise((drawn) => requestAnimationFrame(drawn))
    // Rows are told apart by their first 14 characters, enough for the 13 of Message 10000.
    const tops = () =>
      new Map(
        [...list.querySelectorAll('[role="article"]')].map((row) => [
          row.textContent?.slice(0, 14),
          row.getBoundingClientRect().top,
        ]),
      )
    let [mostRows, jump] = [0, 0]
    for (let step = 0; step < 60; step++) {
      const before = tops()
      list.scrollTop -= 300
      // The second frame leaves time for corrections that follow the first drawing.
      await frame()
      await frame()
      const after = tops()
      mostRows = Math.max(mostRows, after.size)
      // Scrolling up by 300 should move each row down by 300. One that goes from 120 to 424 has
      // jumped by 4. Rows outside the window don't count, as nobody sees them.
      for (const [text, top] of after)
        if (before.has(text) && top > 0 && top < innerHeight)
          jump = Math.max(jump, Math.abs(top - before.get(text)! - 300))
    }
    return { mostRows, jump }
  })
  expect(seen.mostRows).toBeLessThanOrEqual(160)
  expect(seen.jump).toBeLessThan(2)

  await expect(message(10_000)).toHaveCount(0)
  await page.getByRole('button', { name: 'Newest messages' }).tap()
  await expect(message(10_000)).toBeInViewport()
})

test('a menu that a held finger opens stays when the finger leaves', async ({ context }) => {
  const page = await talkWithBo(context, 1)
  await page.evaluate(() => chat.open('Friend'))
  await page.getByRole('tab', { name: 'Messages' }).tap()
  const row = page.getByRole('button', { name: 'Notification' })
  // The row must have come fully into view, or the touch would go to a place it has left.
  await expect(row).toBeInViewport({ ratio: 1 })
  const { x, y, height } = (await row.boundingBox())!
  const finger = await context.newCDPSession(page)
  await finger.send('Input.dispatchTouchEvent', {
    type: 'touchStart',
    touchPoints: [{ x: x + 100, y: y + height / 2 }],
  })
  const menu = page.getByRole('menu')
  // The finger is still down here, so the menu opens by holding and not by release.
  await expect(menu).toBeVisible()
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await page.getByRole('menuitem', { name: 'Clear notification' }).tap()
  await expect(menu).toHaveCount(0)
})

test('the conversation of a group that one is no longer in says so, and takes no messages', async ({
  context,
}) => {
  const page = await openScript(context, 'chat.tsx')
  await page.evaluate(async () => {
    await chat.begin()
    chat.open('Chat', { targetId: 'Group_1798700000000_bo22' })
  })
  await expect(page.getByText('You are no longer in this group.')).toBeVisible()
  // Checked after the notice, since an empty page has no text box either.
  await expect(page.getByRole('textbox')).toHaveCount(0)
})
