/*
 * Opens the page of dialogs.tsx and answers its questions, messages and panels by keyboard and by
 * touch. The page writes each answer into its title, one pair of brackets after the other, so the
 * title shows both what was answered and how often. The small viewports stand for phones lying
 * across, where a dialog has to stay readable and within reach.
 */
import { expect, test } from '@playwright/test'
import { openScript } from './fixtures/openScript'

test('a question is answered by keyboard alone, and confirmed once', async ({ context }) => {
  const page = await openScript(context, 'dialogs.tsx')
  const dialog = page.getByRole('dialog', { name: 'Width in metres' })
  const width = page.getByRole('button', { name: 'Width' })
  const field = dialog.getByRole('textbox')
  const confirm = dialog.getByRole('button', { name: 'Confirm' })

  await width.focus()
  await page.keyboard.press('Enter')
  await expect(field).toBeFocused()
  // With the field focused at first, Tab goes to "Cancel", to "Confirm" and back to the field: the
  // focus must not leave the dialog.
  for (const name of ['Cancel', 'Confirm']) {
    await page.keyboard.press('Tab')
    await expect(dialog.getByRole('button', { name })).toBeFocused()
  }
  await page.keyboard.press('Tab')
  await expect(field).toBeFocused()

  // Lets the page finish the work that a confirmed answer waits for, so the test decides how long
  // the dialog stays busy.
  const answer = () => page.evaluate(() => (window as unknown as { answer(): void }).answer())
  await field.fill('0')
  await page.keyboard.press('Enter')
  // The second Enter falls into the busy time and must not count: the title below has a single
  // "[0]".
  await page.keyboard.press('Enter')
  await expect(confirm).toHaveAttribute('aria-busy', 'true')
  await answer()
  await expect(confirm).not.toHaveAttribute('aria-busy', 'true')
  // The answer 0 leaves the dialog open with its value, ready to be corrected; the answer 6
  // further down closes it.
  await expect(field).toHaveValue('0')
  await expect(page).toHaveTitle('[0]')

  await field.fill('6')
  await page.keyboard.press('Enter')
  await answer()
  await expect(dialog).toBeHidden()
  await expect(width).toBeFocused()

  await page.keyboard.press('Enter')
  await expect(field).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
  // The whole course in one line: the kept-open 0, the accepted 6, and Escape as a cancellation.
  await expect(page).toHaveTitle('[0][6][cancelled]')
})

test('a name is asked for by touch, above the keyboard, until it can be one', async ({ context }) => {
  const page = await openScript(context, 'dialogs.tsx')
  const dialog = page.getByRole('dialog', { name: 'Name of the road' })
  const confirm = dialog.getByRole('button', { name: 'Yes' })

  await page.getByRole('button', { name: 'Name' }).tap()
  // What the keyboard of a phone that lies across leaves.
  await page.setViewportSize({ width: 780, height: 200 })
  // Each value is refused for its own reason, and the button stays disabled until "road_1" fits.
  for (const [value, reason] of [
    ['', 'The name can not be empty.'],
    ['1road', 'The name can only start with a letter.'],
  ] as const) {
    await dialog.getByRole('textbox').fill(value)
    await expect(dialog.getByText(reason)).toBeAttached()
    await expect(confirm).toBeDisabled()
  }
  await dialog.getByRole('textbox').fill('road_1')
  // A ratio of 1 asks for the whole element: a field or button cut off by the low screen would
  // fail.
  await expect(dialog.getByRole('textbox')).toBeInViewport({ ratio: 1 })
  await expect(confirm).toBeInViewport({ ratio: 1 })
  await confirm.tap()
  await expect(dialog).toBeHidden()
  await expect(page).toHaveTitle('[road_1]')
  await expect(page.getByRole('button', { name: 'Name' })).toBeFocused()
})

test('a tap beside a question answers only one that allows it, and with no', async ({ context }) => {
  const page = await openScript(context, 'dialogs.tsx')
  // The second value is the number of dialogs left after the tap: "Hint" closes, "Send" stays.
  for (const [name, left] of [
    ['Hint', 0],
    ['Send', 1],
  ] as const) {
    await page.getByRole('button', { name }).tap()
    await expect(page.getByRole('dialog')).toBeVisible()
    await page.touchscreen.tap(10, 10)
    await expect(page.getByRole('dialog')).toHaveCount(left)
    // Still a single "[no]" after the second round, so the tap beside "Send" gave no answer at
    // all.
    await expect(page).toHaveTitle('[no]')
  }
})

test('a question that is higher than the screen can be read from its beginning', async ({ context }) => {
  const page = await openScript(context, 'dialogs.tsx')
  await page.getByRole('button', { name: 'Delete' }).tap()
  // Made low only after the dialog has opened, so its text no longer fits and has to scroll.
  await page.setViewportSize({ width: 780, height: 150 })
  for (const text of ['These maps use it:', 'Town']) {
    await page.getByText(text).scrollIntoViewIfNeeded()
    await expect(page.getByText(text)).toBeInViewport({ ratio: 1 })
  }
})

test('a message leaves a question free on a phone that lies across', async ({ context }) => {
  const page = await openScript(context, 'dialogs.tsx')
  await page.setViewportSize({ width: 844, height: 330 })
  await page.getByRole('button', { name: 'Delete' }).tap()
  const message = (await page.getByText('Saved Successfully').boundingBox())!
  const question = (await page.getByText('These maps use it:').boundingBox())!
  // The lower edge of the message must lie above the upper edge of the question's text, so neither
  // covers the other.
  expect(message.y + message.height).toBeLessThan(question.y)
})

test('a panel has the keyboard until Escape closes it', async ({ context }) => {
  const page = await openScript(context, 'dialogs.tsx')
  for (const [name, inside] of [
    ['Panel', 'Rename'],
    ['Filter', 'Nearest'],
  ]) {
    const opener = page.getByRole('button', { name })
    const button = page.getByRole('button', { name: inside })
    // Pressing on the locator focuses the opener first, and that is where the focus must return
    // after Escape.
    await opener.press('Enter')
    await page.keyboard.press('Tab')
    await expect(button).toBeFocused()
    await page.keyboard.press('Escape')
    await expect(button).toBeHidden()
    await expect(opener).toBeFocused()
  }
})

test('a question is forgotten once it is answered, goes with its page as a no, and leaves that whole when it breaks down', async ({
  context,
}) => {
  const page = await openScript(context, 'dialogs.tsx')
  const press = (name: string) => page.getByRole('button', { name }).tap()
  const faults: string[] = []
  // Collects the errors of the console from the start, so the breakdown at the end can be counted.
  page.on('console', (message) => void (message.type() === 'error' && faults.push(message.text())))
  await press('Send')
  await expect(page.getByRole('dialog')).toContainText('Bo')
  await press('Yes')
  // Leaves the page while its question "Log out" is open; the title shows that the waiting code
  // got false instead of waiting on.
  await press('Log out')
  await expect(page).toHaveTitle('[sure: false]')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page.getByText('Below')).toBeVisible()

  // The same button as before, but now its dialog breaks down. The page must show the fault, keep
  // its own content and report it just once.
  await press('Send')
  await expect(page.getByText('ran into a fault')).toBeVisible()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(page.getByText('Below')).toBeVisible()
  expect(faults.filter((text) => text.includes('A dialog has broken down'))).toHaveLength(1)
})
