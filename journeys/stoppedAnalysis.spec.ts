/*
 * Stops a buffer analysis at three moments, lets it finish once, and looks for the result after a
 * reload. The first evaluate prepares crossing pipes, the second runs the analyses, and the third
 * reads back from storage in a fresh page. The steps build on each other through one datasource.
 */
import { expect, test } from '@playwright/test'
import { openOnDisk } from './fixtures/openOnDisk'
import { openScript } from './fixtures/openScript'
import type { Exchange } from './pages/exchange'

declare const exchange: Exchange

const path = '/Quorvi/User/Customer/Data/Datasource/Field.pqb'

test('an analysis ends at once when it is stopped, and what it made outlives a reload', async ({
  launchOptions,
}, testInfo) => {
  const context = await openOnDisk(launchOptions, testInfo)
  const page = await openScript(context, 'exchange.ts')
  await page.evaluate(async (path) => {
    const { data, session, wgs84 } = exchange
    await data.createDatasource(path)
    await session.openDatasource('Field')
    await data.createDataset(path, { name: 'Pipes', type: 3, crs: wgs84 })
    // Each crosses all others.
    const pipe = (_: unknown, i: number) => {
      // Directions run from 0 to 2.99 radians, less than half a turn, so no two pipes lie on the
      // same line. Each has its eleventh point (n = 10) at the origin, where they meet.
      const [x, y] = [Math.cos(i / 100) / 100, Math.sin(i / 100) / 100]
      const coordinates = Array.from({ length: 20 }, (_, n) => [x * (n / 10 - 1), y * (n / 10 - 1)])
      return { geometry: { type: 'LineString' as const, coordinates }, values: {} }
    }
    await data.append({ path, dataset: 'Pipes' }, Array.from({ length: 300 }, pipe))
  }, path)

  const found = await page.evaluate(async (path) => {
    const { analyst, data } = exchange
    const field = (dataset: string) => ({ datasource: 'Field', dataset })
    const buffer = (work?: object) =>
      analyst.createBuffer(field('Pipes'), field('Near'), { leftDistance: 5 }, true, false, {}, work)
    const ends: string[] = []
    for (const moment of [0.05, 0.2, 0.6]) {
      const stop = new AbortController()
      const onProgress = (share: number) => share >= moment && stop.abort()
      // A run that ended in spite of the stop would add its result instead of the name Stopped.
      ends.push(await buffer({ onProgress, signal: stop.signal }).catch((error) => error.name))
    }
    // Read before the full run, so that Near would appear here only if a stopped run had left it.
    const { datasets } = await data.datasource(path)
    await buffer()
    return { ends, left: datasets.map(({ name }) => name) }
  }, path)
  expect(found).toEqual({ ends: ['Stopped', 'Stopped', 'Stopped'], left: ['Pipes'] })

  await page.reload()
  const near = await page.evaluate(async (path) => {
    // The reload has ended the page's session, so the datasource must be opened anew.
    await exchange.session.openDatasource('Field')
    return exchange.data.dataset({ path, dataset: 'Near' })
  }, path)
  // The 300 overlapping buffers have become a single object.
  expect(near).toMatchObject({ count: 1, type: 5, crs: { code: 4326 } })
  await context.close()
})
