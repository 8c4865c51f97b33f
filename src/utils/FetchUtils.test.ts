/*
 * Runs FetchUtils against a small HTTP server on the loopback address, so that real requests are
 * built, sent and parsed. The server notes each requested URL in `asked` and replies with what the
 * test has put in `answer`. `asked` is emptied after each test but `answer` is kept, so a test
 * sets its own before it calls.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { mapServers } from '@/constants/mapServers'
import { FetchUtils } from './FetchUtils'
import { shown } from './toast'

const asked: URL[] = []
let answer: unknown
const server = createServer((request, response) => {
  asked.push(new URL(request.url!, 'http://service'))
  // While `answer` is undefined the response is never ended, and the caller waits as it would for
  // a silent service.
  if (answer !== undefined) response.end(JSON.stringify(answer))
})
beforeAll(async () => {
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  // Port 0 lets the system choose a free port, which is known only once the server listens.
  const online = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  // Unless the key is encoded, its "&" would cut it to "a" in the query.
  Object.assign(mapServers, { online, onlineKey: 'a&b' })
})
afterEach(() => {
  asked.length = 0
})
afterAll(() => {
  Object.assign(mapServers, { online: '', onlineKey: '' })
  // The request left unanswered may still hold its connection, and `close` alone would wait for
  // that.
  server.closeAllConnections()
  server.close()
})

test('a way is asked for as the service reads it', async () => {
  answer = [{ pathInfos: [], pathLength: 12345, pathPoints: [] }]
  expect(await FetchUtils.routeAnalyst(10.001, 50, 10.05, 50.05)).toEqual(answer)
  expect(asked[0]!.pathname).toBe(
    '/tolvik/services/navigation/rest/navigationanalyst/China/pathanalystresults.json',
  )
  expect(Object.fromEntries(asked[0]!.searchParams)).toEqual({
    pathAnalystParameters:
      '[{startPoint:{"x":10.001,"y":50},endPoint:{"x":10.05,"y":50.05},routeType:MINLENGTH,to:910111}]',
    key: 'a&b',
  })
})

test('a point has the address that the service knows, and none when it is silent', async () => {
  answer = { formatedAddress: 'Harbour Road 3' }
  expect(await FetchUtils.getPointName(10, 50)).toBe('Harbour Road 3')
  answer = { formatedAddress: '[]' }
  expect(await FetchUtils.getPointName(10, 50)).toBeUndefined()
  answer = undefined
  const start = Date.now()
  expect(await FetchUtils.getPointName(10, 50)).toBeUndefined()
  // The server never replies here, so the call has to give up by itself.
  expect(Date.now() - start).toBeLessThan(3000)
  expect(asked[0]!.searchParams.get('location')).toBe('{"x":10,"y":50}')
})

test('what others have published is found by words, publisher and ending', async () => {
  const rain = { id: 1, nickname: 'Ann', fileName: 'rain.zip' }
  answer = { total: 3, content: [rain, { ...rain, nickname: 'Ben' }, { ...rain, fileName: 'rain.txt' }] }
  const wanted = {
    nickname: 'Ann',
    checkUrl: `${mapServers.online}/datas.json?keywords=`,
    downloadUrl: '/rain',
  }
  const found = await FetchUtils.getDataInfoByUrl(wanted, ['rain', 'snow & ice'], '.zip')
  // Ben's entry fails on the publisher and rain.txt on the ending, while `total` stays 3 as the
  // service gave it.
  expect(found).toEqual({ total: 3, content: [{ ...rain, url: '/rain' }] })
  expect(asked[0]!.searchParams.get('keywords')).toBe('"rain","snow & ice"')
})

test('without a service nothing is asked, and nobody is told of an error', async () => {
  const { online } = mapServers
  mapServers.online = ''
  expect(await FetchUtils.routeAnalyst(10, 50, 11, 50)).toBeUndefined()
  expect(await FetchUtils.getPointName(10, 50)).toBeUndefined()
  expect(await FetchUtils.getDataInfoByUrl({}, 'rain')).toEqual({})
  mapServers.online = online
  expect([asked, shown.now()]).toEqual([[], []])
})
