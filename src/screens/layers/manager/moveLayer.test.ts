import { expect, test } from 'vitest'
import type { LayerRecord } from '@/bridge/EngineBridge'
import { fakeService } from '@/bridge/fakeService'
import { moveLayer } from './moveLayer'

test.each([
  ['below the marks above all others', ['Marks@Label_a#', 'Wells', 'Roads'], 1],
  ['above a theme that has come to lie over the marks', ['Theme', 'Marks@Label_a#', 'Roads'], 0],
])('the top is %s', async (_, names, place) => {
  const calls = fakeService('OMap')
  const layers = names.map((name) => ({ name, path: name }) as LayerRecord)
  await moveLayer(layers.at(-1)!, 'top', layers)
  expect(calls).toEqual([['moveToTop', 'Roads', place]])
})
