import { afterEach, expect, test, vi } from 'vitest'
import { createTilePane } from './tilePane'

vi.mock('@/platform/network', () => ({ network: { onChange: () => () => {} } }))
afterEach(() => vi.unstubAllGlobals())

test('one answer lost on a weak network does not end the keeping of a map', async () => {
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
    await vi.waitFor(() => expect(image.src).not.toBe(''))
    image.dispatchEvent(new Event('load'))
  }
  await load()
  ask.mockRejectedValueOnce(new TypeError('The connection broke off'))
  await load()
  await load()
  expect(ask.mock.calls.filter(([address]) => String(address).endsWith('.png'))).toHaveLength(3)
  end()
})
