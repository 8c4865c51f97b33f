/*
 * Lays a small record over a default style: the packed line colour has to reach line and marker,
 * the text "5" has to count as a number, and 'NULL' has to throw.
 */
import { expect, test } from 'vitest'
import { defaultStyle } from './defaultStyle'
import { styledBy } from './styleRecord'

test('takes over what a style record sets and nothing else', () => {
  const before = defaultStyle(0)
  const after = styledBy(before, '{"LineColor":-2129850,"LineWidth":1,"FillOpaqueRate":70,"MarkerSize":"5"}')
  expect(after.line).toEqual({ ...before.line, color: '#4680DF', width: 1 })
  expect(after.marker).toEqual({ ...before.marker, color: '#4680DF', size: 5 })
  expect(after.fill).toEqual({ ...before.fill, opacity: 0.7 })
  expect(after.text).toEqual(before.text)
  expect(() => styledBy(before, 'NULL')).toThrow()
})
