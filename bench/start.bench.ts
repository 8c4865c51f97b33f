/*
 * Measures starts of the application: on an empty device, without a network, and on a slow line
 * with a slowed processor. The second test puts its own host behind the slow line, and later lets
 * that host give out a fresh build with one changed line, to see how much an update fetches.
 * Counters at the host and on the line tell files and bytes.
 */
import { createServer, type RequestListener } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Page } from '@playwright/test'
import { build } from 'vite'
import { builtFolder, home } from '../host/home.mjs'
import { giveOut } from '../host/server.mjs'
import { App } from '../journeys/fixtures/app'
import { agree } from '../journeys/fixtures/home'
import { measure, note, test } from './measure'
import { openLine } from './slowLine'

test('start', async ({ app }) => {
  await measure('first start, empty device (ms)', () => app.open(), 1)
  // The network may go only once the service worker is active, since the restart depends on what
  // it keeps.
  await app.page.evaluate(() => navigator.serviceWorker.ready)
  await app.offline()
  await measure('start without a network (ms)', () => app.restart())
})

/** Until the next version is on the device and waits for its start. */
const updated = (page: Page) =>
  page.evaluate(async () => {
    const registration = await navigator.serviceWorker.ready
    await registration.update()
    // Looks ten times a second until the new worker is installed and waiting. It has no limit of
    // its own; the test's time limit ends it.
    while (!registration.waiting) await new Promise((resolve) => setTimeout(resolve, 100))
  })

test('first start of a cheap phone on a slow line, and an update', async ({ context }, testInfo) => {
  // Can be exchanged while the host runs, so the new version comes from the same address and
  // counts as an update.
  let give = giveOut(builtFolder)
  let files = 0
  const answer: RequestListener = (request, response) => {
    response.on('finish', () => {
      // Only full answers count; a 304 for an unchanged file doesn't.
      if (response.statusCode === 200) files++
    })
    give(request, response)
  }
  const host = createServer(answer).listen(0, '127.0.0.1')
  await new Promise((listening) => host.on('listening', listening))
  // 200,000 bytes a second are the 1.6 Mbit/s of the notes; each question waits 150 ms.
  const line = await openLine((host.address() as AddressInfo).port, 200_000, 150)
  const app = new App(context, testInfo, line.address)
  const start = performance.now()
  // Set before the application opens, so that its page is caught. The processor then runs at a
  // sixth of its speed.
  context.on('page', async (page) => {
    const processor = await context.newCDPSession(page)
    await processor.send('Emulation.setCPUThrottlingRate', { rate: 6 })
  })
  await app.open()
  await agree(app)
  note('1.6 Mbit/s: Home can be tapped (ms)', performance.now() - start)
  await app.page.evaluate(() => navigator.serviceWorker.ready)
  note('1.6 Mbit/s: works without a network (ms)', performance.now() - start)

  // Dividing by infinity gives no waiting time, so the rest comes at once. Only the delay of each
  // question stays.
  line.speed = Number.POSITIVE_INFINITY
  await app.page.getByText('Ready to work without a network').waitFor()
  const folder = testInfo.outputPath('next')
  await build({
    root: home,
    logLevel: 'error',
    build: { outDir: folder },
    plugins: [
      {
        name: 'change-one-line',
        // Adds a line to one module; undefined leaves the others as they are.
        transform: (code, id) =>
          id.endsWith('/startUp/start.ts') ? `${code}\nconsole.log('new')` : undefined,
      },
    ],
  })
  give = giveOut(folder)
  files = 0
  // The line's count goes on from the first start, so the update is the difference.
  const before = line.received
  await updated(app.page)
  note('update after one changed line (files)', files)
  note('update after one changed line (kB)', (line.received - before) / 1000)
  // Connections that are kept open would otherwise hold up the closing of the host.
  host.closeAllConnections()
  host.close()
  line.close()
})
