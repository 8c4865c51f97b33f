/*
 * Runs the built application in WebKit, laid out as a phone, from first consent to a shared file.
 * The test gives the application out itself and puts a script for files in memory before the
 * workers that need it. One visit collects a point and saves the map; after the browser has ended,
 * a second one imports a file and exports both datasets, which shows what stayed on the phone.
 */
import { readFileSync, writeFileSync } from 'node:fs'
import { createServer, type RequestListener } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import { expect, test } from '@playwright/test'
import { builtFolder } from '../host/home.mjs'
import { withSamples } from '../host/samples.mjs'
import { giveOut } from '../host/server.mjs'
import { openFilesInMemory } from './fixtures/openFilesInMemory'
import { WebKit } from './fixtures/webKit'
import { hasWebKit } from './run/browser.mjs'

const application = withSamples(giveOut(builtFolder))

/** Gives out the application; its workers open files in memory. */
const give: RequestListener = (request, response) => {
  // All other requests go on to the application's own handler unchanged.
  if (!/(data|formats|side)\.worker/.test(request.url ?? '')) return application(request, response)
  response.setHeader('Content-Type', 'text/javascript')
  // The function is written out as source and called first, so that files are replaced before the
  // worker's own code runs.
  response.end(`(${openFilesInMemory})()\n${readFileSync(join(builtFolder, request.url!))}`)
}

const oak = {
  type: 'Feature',
  geometry: { type: 'Point', coordinates: [10.5, 50.5] },
  properties: { name: 'Oak' },
}

test('on an iPhone, what is collected and what comes in stays there and can be handed over', async () => {
  test.skip(!hasWebKit(), 'WebKit is not installed')
  const host = createServer(give)
  // Port 0 lets the system choose a free one, which is read back for the address.
  await new Promise<void>((listening) => host.listen(0, 'localhost', listening))
  const address = `http://localhost:${(host.address() as AddressInfo).port}`
  const folder = test.info().outputPath('phone')
  const phone = new WebKit(folder)
  const tap = async (...names: string[]) => {
    for (const name of names) await phone.tap(name)
  }
  const exported = async (dataset: string) => {
    await tap(`Menu: ${dataset}`, 'Share Dataset', 'Local', '*.geojson', 'Yes', 'Save to device')
    // The file appears some time after the last tap and may be half written, so reading and
    // parsing are repeated until they succeed.
    const read = () => JSON.parse(readFileSync(join(folder, `${dataset}.geojson`), 'utf8')).features
    await expect(read).toPass()
    return read()
  }

  try {
    await phone.open(address)
    await tap('EN', "I've read and agree to the above terms", 'Agree')
    await tap('Surveying', 'Continue here', 'Download')
    await phone.shows('Tovela Done')
    await tap('Start', 'Open Map', 'Tovela', 'Collect', 'Benchmark')
    await phone.shows('Point Draw')
    await phone.touch(195, 420)
    await tap('Submit', 'Cancel', 'Start', 'Save Map')
    await phone.shows('Saved Successfully')
    // Ending the browser between the visits leaves only what was stored in the phone's folder.
    await phone.end()

    await phone.open(address)
    const file = join(folder, 'trees.geojson')
    writeFileSync(file, JSON.stringify({ type: 'FeatureCollection', features: [oak] }))
    await tap('Profile', 'Import')
    // The tap is passed as a function because the file picker it opens has to be answered while it
    // is up.
    await phone.pick(file, () => phone.tap('Add files'))
    await tap('trees', 'Import Data', 'Tovela_collection')
    await phone.shows('Imported Successfully')
    await tap('Back', 'Data', 'Tovela_collection')
    // The imported tree comes out exactly as it went in, geometry and properties included.
    expect(await exported('trees')).toEqual([oak])
    expect(await exported('Benchmark')).toHaveLength(1)
  } finally {
    // Reached after a failure too, so no browser or server outlives the test.
    await phone.end()
    host.closeAllConnections()
    host.close()
  }
})
