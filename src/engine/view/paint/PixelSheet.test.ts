import { afterEach, expect, test, vi } from 'vitest'
import { PixelSheet } from './PixelSheet'

afterEach(() => vi.unstubAllGlobals())

const red = 0xff
const blue = 0xff0000

test.each([
  ['full over nothing', [[blue, 255]], 'ffff0000'],
  ['see-through over nothing', [[blue, 128]], '80ff0000'],
  [
    'see-through over itself',
    [
      [blue, 128],
      [blue, 128],
    ],
    'c0ff0000',
  ],
  [
    'see-through over a full one',
    [
      [red, 255],
      [blue, 128],
    ],
    'ff80007e',
  ],
])('a line covers what it runs over: %s', (_, pens, expected) => {
  const shown: ImageData[] = []
  class Picture {
    data: Uint8ClampedArray
    constructor(width: number, height: number) {
      this.data = new Uint8ClampedArray(4 * width * height)
    }
  }
  class Canvas {
    getContext = () => ({ putImageData: (image: ImageData) => shown.push(image) })
  }
  vi.stubGlobal('ImageData', Picture)
  vi.stubGlobal('OffscreenCanvas', Canvas)
  const sheet = new PixelSheet(8, 3)
  for (const [color, alpha] of pens)
    sheet.line([2, 1.5, 6, 1.5], 0, 2, 1, { color: color!, alpha: alpha!, width: 1 })
  sheet.finish()
  const pixels = new Uint32Array(shown[0]!.data.buffer)
  expect([pixels[4], pixels[12]!.toString(16), pixels[20]]).toEqual([0, expected, 0])
})
