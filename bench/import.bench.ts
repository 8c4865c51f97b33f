import { execFileSync, spawnSync } from 'node:child_process'
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { expect } from '@playwright/test'
import { openOnDisk } from '../journeys/fixtures/openOnDisk'
import { openScript } from '../journeys/fixtures/openScript'
import type { Exchange } from '../journeys/pages/exchange'
import { note, test } from './measure'
import { regionShapefile } from './regionShapefile'

declare const exchange: Exchange

const hasTool = spawnSync('ogr2ogr', ['--version']).status === 0

test('a hundred thousand regions come in', async ({ launchOptions }, testInfo) => {
  const files = regionShapefile(100_000)
  mkdirSync(testInfo.outputDir, { recursive: true })
  for (const [ending, content] of Object.entries(files))
    writeFileSync(testInfo.outputPath(`regions.${ending}`), content)
  const context = await openOnDisk(launchOptions, testInfo)
  const page = await openScript(context, 'exchange.ts')
  await page.route('**/regions.*', (route) =>
    route.fulfill({ body: files[new URL(route.request().url()).pathname.split('.')[1] ?? ''] }),
  )
  await page.evaluate(async (endings) => {
    for (const ending of endings)
      await exchange.files.write(`/in/regions.${ending}`, await (await fetch(`/regions.${ending}`)).blob())
  }, Object.keys(files))

  const taken = { ours: [] as number[], native: [] as number[] }
  const time = async (list: number[], work: () => unknown) => {
    const start = performance.now()
    await work()
    list.push(performance.now() - start)
  }
  // Side by side, so that both have the same machine. Ours ends when a map can draw the data.
  for (let turn = 0; turn < 5; turn++) {
    await page.evaluate((alias) => exchange.createDatasource({ alias }), `Field${turn}`)
    await time(taken.ours, () =>
      page.evaluate((alias) => exchange.importDataset('shp', '/in/regions.shp', { alias }), `Field${turn}`),
    )
    const target = testInfo.outputPath('regions.gpkg')
    if (hasTool)
      await time(taken.native, () =>
        execFileSync('ogr2ogr', [target, testInfo.outputPath('regions.shp'), '-nlt', 'PROMOTE_TO_MULTI']),
      )
    rmSync(target, { force: true })
  }
  await context.close()
  const [first] = taken.ours
  const [ours, native] = [taken.ours, taken.native].map((times) => times.sort((a, b) => a - b)[2])
  note('100k regions from a shapefile, first time (ms)', first!)
  note('100k regions from a shapefile, ready to draw (ms)', ours!)
  if (!native) return
  note('100k regions by ogr2ogr (ms)', native)
  expect(ours).toBeLessThanOrEqual(2 * native)
})
