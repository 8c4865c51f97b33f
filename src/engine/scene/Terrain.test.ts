/*
 * Asks a Terrain over level ground of 200, whose raster and fallback height agree, for one tile,
 * and checks that the answer rules out upsampling.
 */
import { expect, test } from 'vitest'
import { Terrain } from './Terrain'

test('ground without a mesh says that nothing can be made out of it yet, so that it gets one', async () => {
  const bands = [new Float32Array(33 * 33).fill(200)]
  const ask = async () => ({ width: 33, height: 33, bands, ranges: [[200, 200]] as [number, number][] })
  const terrain = new Terrain(ask, { left: 9, right: 10, bottom: 49, top: 50 }, 0.001, () => 200)
  const ground = await terrain.requestTileGeometry(1, 0, 0)
  expect(ground).toHaveProperty('canUpsample', false)
})
