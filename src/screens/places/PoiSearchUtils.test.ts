/*
 * Runs the search for places against a real local HTTP server as the online service and a faked
 * engine as the source of own places. The server notes each query and answers by the radius asked
 * for, so the tests can check both the requests and the merged list. They cover order and
 * distance, the wider second search, and which message a failure brings.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { mapServers } from '@/constants/mapServers'
import { loadLanguage } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { PoiSearchUtils } from './PoiSearchUtils'

const place = (name: string, x: number, y: number) => ({ name, location: { x, y }, address: '' })
const center = { x: 116.4, y: 39.9 }

/** What the service knows, by how far it is asked to look. */
let online: Record<string, object>
const asked: Record<string, string>[] = []
const server = createServer((request, response) => {
  const query = Object.fromEntries(new URL(request.url!, 'http://service').searchParams)
  asked.push(query)
  // A query without a radius is answered from the entry with the empty key.
  response.end(JSON.stringify(online[query.radius ?? '']))
})
// Port 0 lets the system choose a free port, which can be read only once the server listens.
await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
afterAll(() => {
  mapServers.online = ''
  server.close()
})

const says = vi.spyOn(Toast, 'show')
let own: object[]
beforeEach(async () => {
  GLOBAL.language = 'EN'
  await loadLanguage('EN')
  // Emptied in place, because the server's handler keeps pushing to this same array.
  asked.length = 0
  says.mockClear()
  own = []
  online = {}
  mapServers.online = address
  fakeService('OMap', { findPlaces: () => own })
})
/**
 * Flattens an answer to its radius followed by one "name distance" text for each place; a search
 * without an answer stays undefined.
 */
const labels = async (keyWords: string, radius?: number) => {
  const answer = await PoiSearchUtils.getSearchResult(
    { keyWords, location: radius ? center : undefined, radius },
    center,
  )
  return (
    answer && [
      answer.radius,
      ...answer.resultList.map(({ pointName, distance }) => `${pointName} ${distance}`),
    ]
  )
}

test('own and online places stand together by their true distance, in every direction', async () => {
  own = [place('North', 116.4, 39.91)]
  online = { '': { poiInfos: [place('Far', 117.4, 39.9), place('East', 116.41, 39.9), { name: 'Nowhere' }] } }
  // East and North are both 0.01 degrees away, but a degree of longitude is shorter at this
  // latitude, so East comes first with 855m against 1.11km. The entry without a location is left
  // out.
  expect(await labels('fish & chips #1')).toEqual([undefined, 'East 855m', 'North 1.11km', 'Far 85.52km'])
  expect(asked).toEqual([{ key: '', keyWords: 'fish & chips #1' }])
})

test('few places nearby are looked for farther away, and stay when there are no others', async () => {
  const few = { poiInfos: [place('Near', 116.41, 39.9)] }
  online = { 5000: few, 50000: { poiInfos: [place('Near', 116.41, 39.9), place('Next', 116.5, 39.9)] } }
  // One place is fewer than ten, so the search is repeated with 50000. The wider list replaces the
  // first instead of being added to it, which is why Near stands there once.
  expect(await labels('inn', 5000)).toEqual([50_000, 'Near 855m', 'Next 8.55km'])
  expect(asked.map(({ radius }) => radius)).toEqual(['5000', '50000'])
  expect(asked[0]!.location).toBe('{"x":116.4,"y":39.9}')
  online = { 5000: few, 50000: { error: 'none' } }
  // The wider search brings nothing, so the nearby place stays and no wider radius is reported.
  expect(await labels('inn', 5000)).toEqual([undefined, 'Near 855m'])
  expect(says).not.toHaveBeenCalled()
})

test('a service that fails hides no own places, and is named where there are none; a missing one never is', async () => {
  mapServers.online = 'http://127.0.0.1:1'
  own = [place('Own', 116.4, 39.91)]
  expect(await labels('inn')).toEqual([undefined, 'Own 1.11km'])
  expect(says).not.toHaveBeenCalled()
  own = []
  // The own source answers with an empty list while the online one fails, so the search isn't
  // whole and the network is blamed.
  expect(await labels('inn')).toBeUndefined()
  mapServers.online = ''
  expect(await labels('inn')).toBeUndefined()
  // Two messages for three searches: the first search found an own place and therefore stayed
  // silent about the failed service.
  expect(says.mock.calls.flat()).toEqual(['Network Error', 'No search results'])
})
