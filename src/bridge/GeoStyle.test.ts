/*
 * Checks the form in which styles reach the engine: colours as one signed number, and just the
 * fields that were set.
 */
import { expect, test } from 'vitest'
import { GeoStyle } from './GeoStyle'
import { TextStyle } from './TextStyle'

// Alpha takes the top byte, then come blue, green and red: 70, 128, 223 is 0xFFDF8046, or -2129850
// as a signed number of 32 bits. An alpha of 0.5 gives 127.5 and is cut to 127.
test.each([
  [[0, 0, 0], -16777216, { r: 0, g: 0, b: 0, a: 1 }],
  [[255, 255, 255], -1, { r: 255, g: 255, b: 255, a: 1 }],
  [[70, 128, 223], -2129850, { r: 70, g: 128, b: 223, a: 1 }],
  [[0, 255, 0, 0.5], 2130771712, { r: 0, g: 255, b: 0, a: 127 / 255 }],
  [[0, 0, 0, 0], 0, undefined],
])('the colour %j is kept as %d', (color, packed, read) => {
  const [r, g, b, a] = color
  const style = new GeoStyle()
  style.setLineColor(r, g, b, a)
  expect(style.LineColor).toBe(packed)
  expect(style.getLineColor()).toEqual(read)
})

test('only what was set travels to the engine, in the order in which it was first set', () => {
  const style = new GeoStyle()
  expect(JSON.stringify(style)).toBe('{}')
  style.setMarkerSize(4)
  style.setLineColor(70, 128, 223)
  style.setMarkerSize(10)
  expect(JSON.stringify(style)).toBe('{"MarkerSize":10,"LineColor":-2129850}')
})

test('a text style can be sent right after a setter was called', () => {
  const style = new TextStyle()
  style.setForeColor(0, 255, 0, 0.5)
  style.setFontName('Noto')
  expect(JSON.stringify(style)).toBe('{"ForeColor":2130771712,"FontName":"Noto"}')
})
