/*
 * Checks which corner offset each alignment gives a box of 40 by 10.
 */
import { expect, test } from 'vitest'
import { TextAlignment } from '../codes/TextAlignment'
import { defaultStyle } from '../document/defaultStyle'
import { cornerOf } from './drawText'

test.each([
  ['as ever', undefined, [0, 0]],
  ['centred above its place', TextAlignment.BOTTOMCENTER, [-20, -10]],
  ['to the left of it', TextAlignment.MIDDLERIGHT, [-40, -5]],
])('a text stands %s', (_, alignment, corner) => {
  const style = { ...defaultStyle(0).text, alignment }
  // Adding 0 turns -0, as from -40 * 0, into 0; `toEqual` tells them apart.
  expect(cornerOf({ width: 40, height: 10 }, style).map((side) => side + 0)).toEqual(corner)
})
