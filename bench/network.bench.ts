/*
 * Takes 100,000 streets through the whole chain inside the page: import, building a network file,
 * opening it and finding ways. Each step needs the result of the one before. The times are taken
 * in the page, so the cost of talking to the browser stays out, and they come back together to be
 * noted and checked.
 */
import { expect } from '@playwright/test'
import { openOnDisk } from '../journeys/fixtures/openOnDisk'
import { openScript } from '../journeys/fixtures/openScript'
import type { Exchange } from '../journeys/pages/exchange'
import { note, test } from './measure'
import { streetShapefile } from './shapefile'

declare const exchange: Exchange

test('a network of 100,000 roads', async ({ launchOptions }, testInfo) => {
  const context = await openOnDisk(launchOptions, testInfo)
  const page = await openScript(context, 'exchange.ts')
  const contents = streetShapefile(100_000)
  // Serves the parts of the shapefile from memory by their ending, so /roads.dbf gets
  // contents.dbf.
  await page.route('**/roads.*', (route) =>
    route.fulfill({ body: contents[new URL(route.request().url()).pathname.split('.')[1] ?? ''] }),
  )
  const taken = await page.evaluate(async (endings) => {
    for (const ending of endings)
      await exchange.files.write(`/in/roads.${ending}`, await (await fetch(`/roads.${ending}`)).blob())
    const { files, networks, openNetwork, session } = exchange
    const folder = `${session.account}/Data/Datasource`
    const path = `${folder}/town.onm`
    // Gives back the result beside the time, and takes plain and asynchronous work alike.
    const time = async <T>(work: () => T | Promise<T>) => {
      const start = performance.now()
      const made = await work()
      return { made, ms: performance.now() - start }
    }
    const middle = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)]!

    await exchange.createDatasource({ alias: 'Town' })
    const imported = await time(() => exchange.importDataset('shp', '/in/roads.shp', { alias: 'Town' }))
    const built = await time(() =>
      networks.buildOutdoorNetwork({
        ...{ sourceDatasourceName: 'Town', sourceDatasetName: 'roads', sourceDatasetFiled: 'NAME' },
        ...{ datasourceName: 'Town', filePath: path },
      }),
    )
    const opened: number[] = []
    // One after another, so that no opening competes with the next. The network used below is
    // opened once more, untimed.
    for (let turn = 0; turn < 5; turn++) opened.push((await time(() => openNetwork(path, files))).ms)
    const network = await openNetwork(path, files)
    // From one side of the town to the other.
    const { right, top } = network.about.bounds
    // Start and end lie in a box of 0.3 by 0.19 at the upper right corner of the bounds.
    const [left, bottom] = [right - 0.3, top - 0.19]
    const found: number[] = []
    let length = 0
    for (let turn = 0; turn < 9; turn++) {
      // Moves both ends so that no two searches are the same. In turn 4 the share is 0.2: the
      // start lies 0.06 right of the left edge, the end 0.038 below the top.
      const share = turn / 20
      const way = await time(() => {
        // Finding the nearest places counts towards the time, as does the path between them.
        // Without a place near the start, the search fails the test.
        const start = network.nearest([left + (right - left) * share, bottom], 1000)!
        return network.path(start, network.nearest([right, top - (top - bottom) * share], 1000)!)
      })
      found.push(way.ms)
      // Keeps the length of the last way, which is checked below.
      length = way.made!.length
    }
    return { imported: imported.ms, built: built.ms, opened: middle(opened), found: middle(found), length }
  }, Object.keys(contents))
  // Closed before the checks, so a failed one leaves no browser open.
  await context.close()
  note('100k roads: import (ms)', taken.imported)
  note('100k roads: build their network (ms)', taken.built)
  note('100k roads: open their network (ms)', taken.opened)
  note('100k roads: a way through it (ms)', taken.found)
  // Guards the time above: a way of a few steps would be quick but prove nothing.
  expect(taken.length).toBeGreaterThan(10_000)
  // Relative to the import, so it holds on slow machines too: 2 s of import allow less than 10 s
  // of building.
  expect(taken.built / taken.imported).toBeLessThan(5)
  expect(taken.opened).toBeLessThan(200)
  expect(taken.found).toBeLessThan(50)
})
