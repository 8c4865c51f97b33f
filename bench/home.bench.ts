/*
 * Compares the app's start with that of a page built on the spot, which shows a single button from
 * the same toolkit. A script added to the tab marks when the first button is there, and both pages
 * are loaded by turns in that tab. The ratio of the two medians says more than milliseconds do, as
 * both come from the same machine.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { build } from 'vite'
import { home } from '../host/home.mjs'
import { giveOut } from '../host/server.mjs'
import { agree } from '../journeys/fixtures/home'
import { note, test } from './measure'

const turns = 15

/** A page that loads the toolkit and nothing else, to measure our start against. */
async function buildEmptyPage(): Promise<string> {
  // Below home, so that the imports of the page are looked up in the folders above it. The folder
  // test-results must exist already.
  const folder = await mkdtemp(join(home, 'test-results/empty-'))
  await writeFile(
    join(folder, 'index.html'),
    '<!doctype html><div id="root"></div><script type="module" src="./main.tsx"></script>',
  )
  await writeFile(
    join(folder, 'main.tsx'),
    `import { createElement } from 'react'
     import { createRoot } from 'react-dom/client'
     import * as toolkit from 'react-native'
     Object.assign(globalThis, { toolkit })
     createRoot(document.getElementById('root')).render(createElement(toolkit.Text, { role: 'button' }, 'Empty'))`,
  )
  await build({
    root: folder,
    configFile: false,
    logLevel: 'error',
    resolve: { extensions: ['.web.js', '.js', '.tsx', '.ts'] },
    define: { __DEV__: 'false', global: 'globalThis' },
  })
  return join(folder, 'dist')
}

/** Milliseconds from the call of the page until its first button is drawn. */
async function timeToButton(page: Page, address: string): Promise<number> {
  await page.goto(address)
  // Waits until the value is there and not 0. It counts from the start of the page's own
  // navigation, so it needs no subtraction.
  const drawn = await page.waitForFunction(() => (globalThis as { drawn?: number }).drawn)
  return (await drawn.jsonValue()) as number
}

test('home', async ({ app }) => {
  const folder = await buildEmptyPage()
  const host = createServer(giveOut(folder))
  // Port 0 lets the system choose a free one, which is read back below.
  await new Promise<void>((listening) => host.listen(0, '127.0.0.1', listening))
  const empty = `http://localhost:${(host.address() as AddressInfo).port}`
  await app.open()
  await agree(app)
  // From here on the service worker is active, so the timed loads are warm ones.
  await app.page.evaluate(() => navigator.serviceWorker.ready)

  const { page } = app
  // Runs anew in every document before its own scripts, so no load sees the mark of the one
  // before.
  await page.addInitScript(() => {
    const look = () => {
      if (document.querySelector('[role="button"]')) Object.assign(globalThis, { drawn: performance.now() })
      else requestAnimationFrame(look)
    }
    look()
  })
  const times: [number, number][] = []
  for (let turn = 0; turn < turns; turn++)
    times.push([await timeToButton(page, empty), await timeToButton(page, app.address)])
  // With 15 turns this is the eighth value. The map makes a new array, so sorting leaves the pairs
  // in order.
  const middle = (which: 0 | 1) =>
    times.map((pair) => pair[which]).sort((a, b) => a - b)[Math.floor(turns / 2)]!
  note('empty page with the toolkit (ms)', middle(0))
  note('warm start until Home (ms)', middle(1))
  note('warm start, times the empty page', middle(1) / middle(0))
  // Connections kept alive by the browser would otherwise hold the server open.
  host.closeAllConnections()
  host.close()
  // The folder given out is dist, so its parent goes, with the sources.
  await rm(join(folder, '..'), { recursive: true })
})
