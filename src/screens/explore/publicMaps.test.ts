import { beforeEach, expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { itemSize } from './publicItem'
import { findPublicMaps, joinedMaps, rememberedMaps, rememberMaps } from './publicMaps'

const send = vi.hoisted(() => vi.fn())
vi.mock('@/platform/http', async (original) => ({ ...(await original<object>()), http: { send } }))

const device = new DeviceFiles(memoryStore(100_000))
attachFiles({ service: () => device, end: () => {} } as unknown as Channel)

const shelf = { cache: '/Quorvi/Cache/publicMap.txt' }
const item = (id: number, more = {}) => ({
  ...{ id: String(id), type: 'WORKSPACE', serviceStatus: 'PUBLISHED', createTime: id, ...more },
})
/** On three pages; only their owner may see the maps of 4, and 5 isn't published. */
const pages = [
  [item(1), item(2), item(3), item(4), item(5, { serviceStatus: 'UNPUBLISHED' }), item(6, { type: 'PQB' })],
  [item(7), item(8), item(9), item(10)],
  [item(11)],
]
const gone = new Set<string>()

beforeEach(() => {
  gone.clear()
  send.mockImplementation(async (address: string, { query }: { query: { currentPage: number } }) => {
    const [, id = ''] = /\/(\d+)(?:\.json|\/maps\.json)$/.exec(address) ?? []
    const answer = address.endsWith('/datas.json')
      ? { content: pages[query.currentPage - 1], totalPage: pages.length }
      : address.endsWith('/maps.json')
        ? id === '4' || gone.has(id)
          ? { errorMsg: 'private' }
          : [{ name: 'Town', path: `/maps/${id}` }]
        : { dataItemServices: [{ serviceType: 'RESTMAP', address: `/services/${id}` }] }
    return { ok: true, json: async () => answer }
  })
})

const ids = (items: { id: string }[]) => items.map(({ id }) => id)

test('finds the maps that everybody may see until there are enough, and remembers them while they are seen', async () => {
  const { found, next } = await findPublicMaps(shelf, 1)
  expect(ids(found)).toEqual(['1', '2', '3', '7', '8', '9', '10'])
  expect(found[0]?.thumbnail).toBe('/maps/1/entireImage.png?')
  expect(next).toBe(3)
  expect((await findPublicMaps(shelf, next!)).next).toBeUndefined()

  await rememberMaps(shelf, joinedMaps(found.slice(0, 2), found.slice(1, 4)))
  gone.add('2')
  expect(ids(await rememberedMaps(shelf))).toEqual(['7', '3', '1'])
  await device.write(shelf.cache, '{"damaged')
  expect(await rememberedMaps(shelf)).toEqual([])
})

test.each([
  [104_857, '102.40K'],
  [104_858, '0.10MB'],
])('%d bytes read %s', (bytes, text) => {
  expect(itemSize(bytes)).toBe(text)
})
