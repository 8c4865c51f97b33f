/*
 * Checks colour modes and adjustments on single colours, on the map's ground and on packed grid
 * cells, which must match what `tonedGround` gives for the same colour.
 */
import { expect, test } from 'vitest'
import { FixColorMode } from '../../codes/FixColorMode'
import type { ColorMode } from '../../document/types'
import { type Element, parse, toneClasses, toned, tonedGround } from './tone'

// #F9A825 has a lightness of about 0.7: above the 0.35 for areas, so white, but below the 0.85 for
// lines, so black.
test.each<[string, string, Element, ColorMode, Record<number, number>, string]>([
  ['stays as it is', '#C8553D', 'line', 0, {}, '#C8553D'],
  ['turns black as a line', '#F9A825', 'line', 1, {}, '#000000'],
  ['turns white as an area', '#F9A825', 'fill', 1, {}, '#FFFFFF'],
  ['turns grey', '#FF0000', 'fill', 2, {}, '#4C4C4C'],
  ['turns white as a line on a black map', '#F9A825', 'line', 3, {}, '#FFFFFF'],
  ['changes only when black or white', '#F9A825', 'line', 4, {}, '#F9A825'],
  ['changes when black', '#101010', 'line', 4, {}, '#EFEFEF'],
  ['goes half the way to white', '#FF0000', 'line', 0, { [FixColorMode.FCM_LB]: 50 }, '#FF8080'],
  ['goes round the colour circle', '#FF0000', 'mark', 0, { [FixColorMode.FCM_TH]: 100 }, '#00FFFF'],
  ['loses its colour', '#FF0000', 'border', 0, { [FixColorMode.FCM_BS]: -100 }, '#808080'],
  ['stays when another element is adjusted', '#FF0000', 'fill', 0, { [FixColorMode.FCM_LB]: 50 }, '#FF0000'],
])('a colour %s', (_, color, element, mode, fixed, expected) => {
  expect(toned(color, element, { mode, fixed })).toBe(expected)
})

test('a white map is black in the reversed modes', () => {
  expect([0, 1, 2, 3, 4].map((mode) => tonedGround('#FFFFFF', mode as ColorMode))).toEqual([
    '#FFFFFF',
    '#FFFFFF',
    '#FFFFFF',
    '#000000',
    '#000000',
  ])
})

test.each<ColorMode>([1, 2, 3, 4])(
  'classes of a grid have the colours of their legend in mode %i',
  (mode) => {
    // The grey has a lightness of 0.42, between the area limit of 0.35 and the middle: it tells
    // the rule for classes from that of `tonePixels`, which would turn it black.
    const colors = ['#6B6B6B', '#F9A825', '#101010']
    // Adds instead of using bit operators, whose signed result would be negative with the top byte
    // set.
    const cells = Uint32Array.from(colors, (color) => {
      const [r, g, b] = parse(color)
      return 0xff000000 + b * 65536 + g * 256 + r
    })
    toneClasses(cells, mode)
    const shown = Array.from(cells, (cell) => [cell & 255, (cell >> 8) & 255, (cell >> 16) & 255])
    expect(shown).toEqual(colors.map((color) => parse(tonedGround(color, mode))))
  },
)
