/*
 * Runs pixels through palette and its colours through recolored, then checks by lightness that
 * ground, regions and lines stay apart. Even one colour must do, since recolored fills up to five
 * shades.
 */
import { expect, test } from 'vitest'
import { defaultStyle } from '../document/defaultStyle'
import { newMap } from '../document/newMap'
import type { VectorLayer } from '../document/types'
import { lightness, parse } from './paint/tone'
import { palette, recolored } from './pictureColors'

const [blue, sky, white, black] = [
  [0, 70, 173, 255],
  [0, 144, 224, 255],
  [255, 255, 255, 255],
  [0, 0, 0, 255],
]
/**
 * Alpha 0 is below the limit of palette, so these pixels count as no colour.
 */
const nothing = [0, 0, 0, 0]

test.each([
  ['much blue on a little white', [...Array(90).fill(blue), ...Array(10).fill(white)], 2],
  ['much white around a little blue', [...Array(90).fill(white), ...Array(10).fill(blue)], 2],
  ['blue on sky blue', [blue, blue, sky], 2],
  ['blue on nothing', [nothing, blue, blue], 1],
  ['black on nothing', [nothing, black], 1],
  ['white on nothing', [nothing, white], 1],
])('a logo of few colours leaves a map that can be read: %s', (_, pixels, count) => {
  const colors = palette(pixels.flat(), 8)
  expect(colors).toHaveLength(count)
  const map = newMap('Map')
  // One layer used twice still gets two looks, as recolored moves on a shade per vector layer.
  const layer = { kind: 'vector', style: defaultStyle(0) } as VectorLayer
  const { layers, settings } = recolored({ ...map, layers: [layer, layer] }, colors)
  const looks = layers.map((each) => (each as VectorLayer).style)
  const seen = [settings.background, ...looks.flatMap(({ fill, line }) => [fill.color, line.color])]
  expect(new Set(seen).size).toBeGreaterThanOrEqual(4)
  const light = (color: string | null | undefined) => lightness(parse(color!))
  for (const { fill, line } of looks) {
    expect(light(settings.background) - light(fill.color)).toBeGreaterThan(0.05)
    // The second layer is the tight case: of five shades it takes the third and fourth, which are
    // neighbours.
    expect(light(fill.color) - light(line.color)).toBeGreaterThan(0.1)
  }
})
