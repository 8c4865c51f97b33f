/*
 * Draws on a small sheet and reads the pixels back through a stubbed canvas, as numbers with alpha
 * in the highest byte. Single pixels are compared for blending, sums of alpha for covered ground.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { PixelSheet } from './PixelSheet'

afterEach(() => vi.unstubAllGlobals())

const red = 0xff
const blue = 0xff0000

/** The pixels of a sheet of 8 by 3. */
function drawn(draw: (sheet: PixelSheet) => void): Uint32Array {
  const shown: Uint8ClampedArray[] = []
  class Picture {
    constructor(readonly data: Uint8ClampedArray) {}
  }
  class Canvas {
    /**
     * The copy is needed because `drawOn` empties the sheet's memory right afterwards. It also has
     * a buffer of its own, just as long as the image, even if the sheet reuses a larger one.
     */
    getContext = () => ({ putImageData: ({ data }: ImageData) => shown.push(data.slice()) })
  }
  vi.stubGlobal('ImageData', Picture)
  vi.stubGlobal('OffscreenCanvas', Canvas)
  const sheet = new PixelSheet(8, 3)
  draw(sheet)
  sheet.drawOn({ drawImage: () => {} } as unknown as OffscreenCanvasRenderingContext2D, 1)
  return new Uint32Array(shown[0]!.buffer)
}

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
  const pixels = drawn((sheet) => {
    for (const [color, alpha] of pens)
      sheet.line([2, 1.5, 6, 1.5], 0, 2, 1, { color: color!, alpha: alpha!, width: 1 })
  })
  // Pixel 12 is column 4 of row 1, which the line fills exactly; 4 and 20 lie above and below it.
  // Twice 128 gives 128 + 128 - 64 = 192, or c0.
  expect([pixels[4], pixels[12]!.toString(16), pixels[20]]).toEqual([0, expected, 0])
})

// Each region takes half of pixel 4, an alpha of 128. With overlap 0 they add up to 256, capped at
// 255; with 1 the common 64 goes off, leaving c0.
test.each([
  ['side by side', blue, 0, 'ffff0000'],
  ['side by side in two colours', red, 0, 'ff80007f'],
  ['by chance', blue, 1, 'c0ff0000'],
])('regions share a pixel %s', (_, color, overlap, expected) => {
  const pixels = drawn((sheet) => {
    sheet.cover(3, 1, 4.5, 2, { color, alpha: 255, beyond: 0, overlap })
    sheet.cover(4.5, 1, 6, 2, { color: blue, alpha: 255, beyond: 0, overlap })
  })
  expect(pixels[12]!.toString(16)).toBe(expected)
})

test('the border of a region has its corners', () => {
  // Segments end on whole pixels, so one position may cover too much or too little; twenty shifts
  // of 1/20 pixel even that out.
  const ink = Array.from({ length: 20 }, (_, step) => {
    const [left, right] = [1 + step / 20, 5 + step / 20]
    const ring = [left, 0.5, right, 0.5, right, 2.5, left, 2.5, left, 0.5]
    return drawn((sheet) => sheet.line(ring, 0, 5, 1, { color: blue, alpha: 255, width: 1 }))
  })
  const covered = ink.flatMap((pixels) => [...pixels]).reduce((sum, pixel) => sum + (pixel >>> 24) / 255, 0)
  expect(Math.abs(covered / 20 - (5 * 3 - 3 * 1))).toBeLessThan(0.2)
})

test('a border that hides the fill is as dark as it is wide', () => {
  // The colours are all 0 since only alpha is summed: width 1 and 0.5 beyond make a square of 1.5.
  const ink = { filled: 1, lined: 1, edge: 0.5, colors: new Int32Array(256) }
  const pixels = drawn((sheet) => sheet.frame(4.2, 1.4, 1, 1, 0.5, ink))
  const covered = pixels.reduce((sum, pixel) => sum + (pixel >>> 24) / 255, 0)
  expect(covered).toBeCloseTo(1.5 ** 2, 1)
})
