/*
 * Checks that cells with classes come out as the pixels of their class colours.
 */
import { expect, test, vi } from 'vitest'
import { picture } from './picture'

test('classes have their colours on the ground too', () => {
  vi.stubGlobal(
    'ImageData',
    class {
      /**
       * Three cells of four bytes; the last one, without a colour, stays 0 and so transparent.
       */
      data = new Uint8ClampedArray(12)
    },
  )
  const classes = [
    { value: 3, color: '#00C800', name: 'Wood' },
    { value: 7, color: '#0000FF80', name: 'Marsh' },
    { value: 8, color: null, name: 'Unknown' },
  ]
  const bands = [Float32Array.of(3, 7, 8)]
  const { data } = picture({ width: 3, height: 1, bands, ranges: [[3, 8]], classes })
  expect([...data]).toEqual([0, 200, 0, 255, 0, 0, 255, 128, 0, 0, 0, 0])
  vi.unstubAllGlobals()
})
