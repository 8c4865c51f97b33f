/*
 * Proves that a choice dispatched to the store outlives the page that made it, however that page
 * ends. Each case dispatches in one page, ends it at once and reads the setting from a second page
 * of the same browser context, which shares its storage.
 */
import { type BrowserContext, expect, type Page, test } from '@playwright/test'
import { openScript } from './fixtures/openScript'
import type { Store } from './pages/store'

declare const app: Store

/** Starts the store as the tab does that holds the device. */
async function start(context: BrowserContext): Promise<Page> {
  const page = await openScript(context, 'store.ts')
  await page.waitForFunction(() => 'app' in globalThis)
  await page.evaluate(async () => {
    await app.persistor.restored
    // Called only once the saved state is back, so the second page compares what was restored and
    // not a fresh start.
    app.persistor.keepChanges()
  })
  return page
}

const endings: [string, (page: Page) => Promise<unknown>][] = [
  ['is closed', (page) => page.close()],
  ['is left for another page', (page) => page.goto('about:blank')],
]
for (const [how, end] of endings)
  test(`a choice made just before the application ${how} is still there`, async ({ context }) => {
    const page = await start(context)
    await page.evaluate(() => app.store.dispatch(app.setLanguage('FR')))
    await end(page)
    const next = await start(context)
    expect(await next.evaluate(() => app.store.getState().setting.language)).toBe('FR')
  })
