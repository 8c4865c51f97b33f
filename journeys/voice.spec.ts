import { expect, test } from '@playwright/test'
import { openScript } from './fixtures/openScript'
import type { Voice } from './pages/voice'

declare const voice: Voice

/** A recogniser that hears what the page's title says as soon as the title changes. */
function hearTitle() {
  class Recogniser {
    onstart?: () => void
    onend?: () => void
    onresult?: (event: object) => void
    start() {
      this.onstart?.()
      new MutationObserver((_, observer) => {
        observer.disconnect()
        for (const transcript of ['zoom', document.title]) this.onresult?.({ results: [[{ transcript }]] })
        this.onend?.()
      }).observe(document.head, { childList: true, subtree: true, characterData: true })
    }
    stop() {
      this.onend?.()
    }
  }
  Object.assign(window, { SpeechRecognition: Recogniser, webkitSpeechRecognition: Recogniser })
}

const say = (words: string) => {
  document.title = words
}

test('a spoken command runs once, after it could be read, and never once the panel is closed', async ({
  context,
}) => {
  await context.addInitScript(hearTitle)
  const page = await openScript(context, 'voice.tsx')
  const panel = page.getByRole('dialog', { name: 'Voice input' })
  const listening = panel.getByRole('button', { name: 'Voice input', pressed: true })
  const commands = () => page.evaluate(() => voice.commands)
  await page.clock.install()

  await page.evaluate(() => voice.panel?.setVisible(true))
  await expect(listening).toBeVisible()
  await expect(panel).toContainText('Say something')
  await page.evaluate(say, 'zoom in')
  await expect(panel).toContainText('zoom in')
  expect(await commands()).toEqual([])
  await page.clock.runFor(1500)
  expect(await commands()).toEqual(['zoom in'])

  await panel.getByRole('button', { name: 'Voice input' }).tap()
  await expect(listening).toBeVisible()
  await page.evaluate(say, 'close')
  await expect(panel).toContainText('close')
  await panel.getByRole('button', { name: 'Close' }).tap()
  await expect(panel).toBeHidden()
  await page.clock.runFor(1500)
  expect(await commands()).toEqual(['zoom in'])
})

test('a browser that recognises no speech says so', async ({ context }) => {
  await context.addInitScript(() => {
    Reflect.deleteProperty(window, 'SpeechRecognition')
    Reflect.deleteProperty(window, 'webkitSpeechRecognition')
  })
  const page = await openScript(context, 'voice.tsx')
  await page.evaluate(() => voice.panel?.setVisible(true))
  await expect(page.getByText('This browser cannot recognize speech')).toBeVisible()
})
