/*
 * Runs a clipping job over 5000 parcels on a real page, stopping it at several shares of the work
 * and then letting it finish. The page's tools do the work inside evaluate, and only plain values
 * come back to be checked. The stopped runs come first and share one datasource with the full run,
 * so anything they left there would show up in the counts.
 */
import { expect, test } from '@playwright/test'
import { openOnDisk } from './fixtures/openOnDisk'
import { openScript } from './fixtures/openScript'
import type { Exchange } from './pages/exchange'

declare const exchange: Exchange

const path = '/Quorvi/User/Customer/Data/Datasource/Field.pqb'

test('long work tells how far it is, brings its results home, and leaves nothing when it is stopped', async ({
  launchOptions,
}, testInfo) => {
  const context = await openOnDisk(launchOptions, testInfo)
  const page = await openScript(context, 'exchange.ts')
  await page.evaluate(async (path) => {
    const { data, wgs84 } = exchange
    await data.createDatasource(path)
    await data.openDatasource(path)
    await data.createDataset(path, { name: 'Parcels', type: 5, crs: wgs84 })
    const parcel = (_: unknown, i: number) => {
      // A grid of 100 columns and 50 rows, 0.01 apart. Parcel 4999 starts at x 0.99 and y 0.49;
      // with sides of 0.008, neighbours never touch.
      const [x, y] = [(i % 100) / 100, Math.floor(i / 100) / 100]
      const ring = [0, 1, 2, 3, 0].map((n) => [x + (n % 3 === 0 ? 0 : 0.008), y + (n < 2 ? 0 : 0.008)])
      return { geometry: { type: 'Polygon' as const, coordinates: [ring] }, values: {} }
    }
    await data.append({ path, dataset: 'Parcels' }, Array.from({ length: 5000 }, parcel))
  }, path)

  /** Cuts half of the parcels out. Stops at a share of the work, when one is given. */
  const cut = (stopAt?: number) =>
    page.evaluate(
      async ([path, stopAt]) => {
        const { data, files, sideWork, intoDatasource, wgs84 } = exchange
        const stop = new AbortController()
        const told: number[] = []
        // The ring reaches from x -1 to 0.504 and well past the rows. Columns 0 to 50 fall in, the
        // last cut midway between 0.50 and 0.508: 51 columns of 50 parcels give the 2550 expected
        // below.
        const ring = [0, 1, 2, 3, 0].map((n) => [n % 3 === 0 ? -1 : 0.504, n < 2 ? -1 : 2])
        const answer = await sideWork({
          job: 'clip',
          inputs: [{ path, dataset: 'Parcels' }],
          order: { ring, crs: wgs84, cuts: [{ side: 'inside', isExact: true, filter: '' }] },
          takeHome: (from) => intoDatasource(data, from, path),
          signal: stop.signal,
          onProgress(share) {
            told.push(share)
            if (stopAt !== undefined && share >= stopAt) stop.abort()
          },
        }).catch((error) => error.name)
        const { datasets } = await data.datasource(path)
        const left = async () => (await files.list('/.unfinished')).length
        // Clearing up may go on after the answer, so the folder gets about ten seconds to become
        // empty before what is left is counted.
        for (let turn = 0; turn < 100 && (await left()) > 0; turn++)
          await new Promise((resolve) => setTimeout(resolve, 100))
        return {
          answer,
          told,
          found: datasets.map(({ name, count }) => [name, count]),
          left: await left(),
        }
      },
      [path, stopAt] as const,
    )

  for (const stopAt of [0.01, 0.1, 0.5, 0.8])
    expect(await cut(stopAt)).toMatchObject({ answer: 'Stopped', found: [['Parcels', 5000]], left: 0 })
  const { answer, told, found, left } = await cut()
  expect([answer, found, left]).toEqual([
    ['Parcels_1'],
    [
      ['Parcels', 5000],
      ['Parcels_1', 2550],
    ],
    0,
  ])
  expect(told.length).toBeGreaterThan(5)
  // Equal to its own sorted copy, so progress may pause but never run backwards.
  expect(told).toEqual([...told].sort((a, b) => a - b))
  await context.close()
})
