/*
 * Checks two things of `createTilePane` without a real network: that a failed fetch doesn't stop
 * later tiles of the same server from being fetched, and which address a place gets under each way
 * of numbering rows.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { createTilePane } from './tilePane'

vi.mock('@/platform/network', () => ({ network: { onChange: () => () => {} } }))
afterEach(() => vi.unstubAllGlobals())

test('one answer lost on a weak network does not end the keeping of a map', async () => {
  // The pane resolves each tile address against `location.href`.
  vi.stubGlobal('location', new URL('https://quorvi.example/'))
  const ask = vi.fn(async (_: string | URL) => new Response('tile'))
  vi.stubGlobal('fetch', ask)
  const { layer, end } = createTilePane({
    address: 'https://tiles.example/{z}/{x}/{y}.png',
    grid: 'mercator',
  })
  const load = async () => {
    const image = Object.assign(new EventTarget(), { src: '' })
    const tile = { getImage: () => image }
    layer.getSource()!.getTileLoadFunction()(tile as never, 'https://tiles.example/1/0/0.png')
    // `src` is set only once the fetch has settled, so the event must wait for it.
    await vi.waitFor(() => expect(image.src).not.toBe(''))
    image.dispatchEvent(new Event('load'))
  }
  await load()
  // The first answer marked the server as open. This failure falls back to the plain address, and
  // the `load` event after it must not undo that mark, or the third tile would never reach
  // `fetch`.
  ask.mockRejectedValueOnce(new TypeError('The connection broke off'))
  await load()
  await load()
  expect(ask.mock.calls.filter(([address]) => String(address).endsWith('.png'))).toHaveLength(3)
  end()
})

const west = -20037508.34
/**
 * `top` is where rows start. From the southern edge the place gets row -2, which `{-y}` turns into
 * -1 - (-2) = 1; the usual grid has row 0 and gets 2 - 1 - 0 = 1.
 */
const levels = (top: number) =>
  [156543.03, 78271.52].map((pixel, level) => ({ name: `web:${level}`, pixel, left: west, top, side: 256 }))

test.each([
  ['the usual grid', '{z}/{x}/{y}', undefined, '1/0/0'],
  ['levels with names of their own', '{z}/{x}/{y}', levels(-west), 'web:1/0/0'],
  ['rows from the south', '{z}/{x}/{-y}', levels(west), 'web:1/0/1'],
  ['rows from the south of the usual grid', '{z}/{x}/{-y}', undefined, '1/0/1'],
])('finds the tile of a place in the north-west: %s', (_, address, own, tile) => {
  const bounds = { left: -120, bottom: 20, right: -60, top: 80 }
  const { layer, end } = createTilePane({ address, grid: 'mercator', levels: own, bounds })
  const source = layer.getSource()!
  const place = source.getTileGrid()!.getTileCoordForCoordAndZ([-1e7, 1e7], 1)
  expect(source.getTileUrlFunction()(place, 1, source.getProjection()!)).toBe(tile)
  end()
})
