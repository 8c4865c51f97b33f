/*
 * Opens the voice panel in a page whose speech recognition is played by the test, and watches
 * which commands reach the application. Words are fed in with say, and a faked clock steps over
 * the pause between hearing a command and running it. Two further tests cover browsers that listen
 * only after a tap and those that cannot listen.
 */
import { expect, test } from '@playwright/test'
import { hearTitle, say } from './fixtures/hearTitle'
import { noteTaps } from './fixtures/noteTaps'
import { openScript } from './fixtures/openScript'
import type { Voice } from './pages/voice'

declare const voice: Voice

test('a spoken command runs once, after it could be read, and never once the panel is closed', async ({
  context,
}) => {
  await context.addInitScript(hearTitle)
  const page = await openScript(context, 'voice.tsx')
  const panel = page.getByRole('dialog', { name: 'Voice input' })
  const listening = panel.getByRole('button', { name: 'Voice input', pressed: true })
  const commands = () => page.evaluate(() => voice.commands)
  // Installed before the panel opens, so its timers hang on the faked clock and can be run on
  // without waiting.
  await page.clock.install()

  await page.evaluate(() => voice.panel?.setVisible(true))
  await expect(listening).toBeVisible()
  await expect(panel).toContainText('Say something')
  await page.evaluate(say, 'zoom in')
  await expect(panel).toContainText('zoom in')
  // The words are on the panel but nothing has run yet, which leaves time to read them.
  expect(await commands()).toEqual([])
  await page.clock.runFor(1500)
  expect(await commands()).toEqual(['zoom in'])

  await panel.getByRole('button', { name: 'Voice input' }).tap()
  await expect(listening).toBeVisible()
  await page.evaluate(say, 'close')
  await expect(panel).toContainText('close')
  await panel.getByRole('button', { name: 'Close' }).tap()
  await expect(panel).toBeHidden()
  // The full pause passes after closing, yet the list still holds just the first command, so
  // closing has called off the second.
  await page.clock.runFor(1500)
  expect(await commands()).toEqual(['zoom in'])
})

test('phones that listen only to whoever has just tapped hear the first word', async ({ context }) => {
  await context.addInitScript(noteTaps)
  await context.addInitScript(hearTitle)
  const page = await openScript(context, 'voice.tsx')
  const panel = page.getByRole('dialog', { name: 'Voice input' })
  const listening = panel.getByRole('button', { name: 'Voice input', pressed: true })
  await page.evaluate(() => voice.panel?.setVisible(true))
  // Opened by a script and not by a tap, the panel cannot listen yet and has to ask for one.
  await expect(panel).toContainText('then tap the microphone')
  await panel.getByRole('button', { name: 'Voice input' }).tap()
  await expect(listening).toBeVisible()
  await panel.getByRole('button', { name: 'Close' }).tap()
  await expect(panel).toBeHidden()

  // Now the panel is opened from within a click, so the tap that opens it also permits listening
  // and no second one is needed.
  await page.evaluate(() => document.addEventListener('click', () => voice.panel?.setVisible(true)))
  await page.touchscreen.tap(5, 5)
  await expect(listening).toBeVisible()
})

test('a browser that recognises no speech says so', async ({ context }) => {
  await context.addInitScript(() => {
    // Both names have to go, the standard one and the prefixed one, or the panel could still find
    // a recogniser.
    Reflect.deleteProperty(window, 'SpeechRecognition')
    Reflect.deleteProperty(window, 'webkitSpeechRecognition')
  })
  const page = await openScript(context, 'voice.tsx')
  await page.evaluate(() => voice.panel?.setVisible(true))
  await expect(page.getByText('This browser cannot recognize speech')).toBeVisible()
})
