/*
 * Keeps garbage collection running in the page's workers while a file is appended to and a
 * datasource is created and opened, so that an answer lost on the way shows as a call that never
 * ends.
 */
import { expect, test } from '@playwright/test'
import { openOnDisk } from './fixtures/openOnDisk'
import { openScript } from './fixtures/openScript'
import type { Engine } from './pages/data'

declare const engine: Engine
declare const gc: (options: { execution: 'async' }) => void

test('files are written on while the browser clears its garbage away', async ({
  launchOptions,
}, testInfo) => {
  // A lost answer keeps everything waiting.
  test.setTimeout(60_000)
  const args = [...(launchOptions.args ?? []), '--js-flags=--expose-gc']
  const context = await openOnDisk({ ...launchOptions, args }, testInfo)
  const page = await openScript(context, 'data.ts')
  await page.evaluate(() => engine.files.createFolder('/Quorvi'))
  // Playwright lists the workers that run at this moment, so a file call has to come before this
  // loop.
  for (const worker of page.workers())
    await worker.evaluate(() => void setInterval(() => gc({ execution: 'async' }), 2))
  const written = await page.evaluate(async () => {
    const { data, files } = engine
    for (let step = 0; step < 20; step++) await files.append('/Quorvi/walk.track', `${step}`)
    await data.createDatasource('/Quorvi/Site.pqb')
    await data.openDatasource('/Quorvi/Site.pqb')
    return (await files.readText('/Quorvi/walk.track')).length
  })
  // Steps 0 to 9 write one character each and 10 to 19 write two: 10 + 20 = 30.
  expect(written).toBe(30)
  await context.close()
})
