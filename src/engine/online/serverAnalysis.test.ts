/*
 * Takes the analysis client through real HTTP: a local host hands requests on to the GIS server of
 * the fixtures. All tests share both servers and one login, and the radius of a density order
 * picks how the server behaves.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { askGisServer, gisServerAt } from '@/platform/askGisServer'
import { passOn } from '../../../host/passOn.mjs'
import { gisPassword, startGisServer } from '../../../journeys/fixtures/gisServer'
import { pageInNode } from '../../../journeys/fixtures/pageInNode'
import { serverCatalogue, startOnServer } from './serverAnalysis'

let gis: Awaited<ReturnType<typeof startGisServer>>
/**
 * `gis` is still unset here; it is read per request, so nothing may call the host before
 * `beforeAll` has filled it.
 */
const host = createServer((request, response) =>
  passOn([gis.server], () => response.end())(request, response),
)
const server = { ip: '127.0.0.1', port: '' }

beforeAll(async () => {
  gis = await startGisServer()
  server.port = gis.address.split(':')[1]!
  // Port 0 lets the system choose a free one, known only once the host listens.
  await new Promise<void>((listening) => host.listen(0, '127.0.0.1', listening))
  pageInNode(`http://localhost:${(host.address() as AddressInfo).port}`)
  await askGisServer(server, 'security/login.json', { method: 'POST', json: { password: gisPassword } })
})
afterEach(() => {
  vi.useRealTimers()
})
afterAll(() => {
  vi.unstubAllGlobals()
  gis.stop()
  host.closeAllConnections()
  host.close()
})

const begin = (radius: number, signal?: AbortSignal) =>
  startOnServer(server, 'density', { radius }, { signal })

test('an analysis ends with maps of the server that was asked, or with its own words', async () => {
  expect((await serverCatalogue(server)).datasetNames).toEqual(['Trees', 'Homes & yards'])
  const maps = [expect.stringMatching(`^${gis.server}/.*density_`)]
  expect(await (await begin(200))()).toMatchObject({ result: true, datasources: maps })
  expect(await (await begin(13))()).toMatchObject({ result: false, error: 'The radius brings bad luck' })
  // A job that ends on a foreign host rejects, whereas one that the server reports as failed
  // resolves with `result: false`.
  await expect((await begin(16))()).rejects.toThrow('10.0.0.1')
})

test('a server is found by its whole address', async () => {
  const { datasetCount } = await serverCatalogue(gisServerAt(`${gis.server}/tolvik/`)!)
  expect(datasetCount).toBe(2)
})

test('a server that falls silent is given up after 20 seconds', async () => {
  const end = await begin(14)
  // Faked only after the job has begun, and only these two, so that network events still run.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  // Attached before time advances, or the rejection would go unhandled.
  const outcome = expect(end()).rejects.toMatchObject({ code: 'timeout' })
  await vi.advanceTimersByTimeAsync(20_000)
  await outcome
})

test('what is stopped here ends there, too', async () => {
  const stopped = async () => (await (await askGisServer(server, 'orders.json')).json()).stopped
  const stop = new AbortController()
  const end = await begin(15, stop.signal)
  const before = await stopped()
  const outcome = end()
  // `end()` must already run: its `catch` sends the DELETE.
  stop.abort()
  await expect(outcome).rejects.toThrow()
  // Nobody awaits that DELETE, so the count may rise after the rejection.
  await vi.waitFor(async () => expect(await stopped()).toBe(before + 1))
})
