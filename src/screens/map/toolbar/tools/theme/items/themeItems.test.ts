/*
 * These tests check the arithmetic of the bounds that neighbouring ranges share: how far one may
 * move, how it is rounded and how ranges are spread. Results are reduced to the numbers between
 * "min" and "max", so undefined means that the text was refused.
 */
import { expect, test } from 'vitest'
import { decimalsOf, moveBound, spreadRanges, type ThemeItem } from './themeItems'

const color = { r: 1, g: 2, b: 3 }
const range = (start: string | number, end: string | number): ThemeItem => ({
  visible: true,
  color,
  start,
  end,
  caption: `${start} <= X < ${end}`,
})
const four = [range('min', '10'), range('10', '20'), range('20', '30'), range('30', 'max')]
const bounds = (items: readonly ThemeItem[] | undefined) => items?.slice(0, -1).map(({ end }) => Number(end))

// Bounds are whole here, so range 1 may end from 10 + 1 = 11 to 30 - 1 = 29. At the outer places,
// "min" or "max" becomes NaN, and comparing with it clamps nothing.
test.each([
  ['between its neighbours', 1, '25', [10, 25, 30]],
  ['below its own start', 1, '5', [10, 11, 30]],
  ['above the next end', 1, '45', [10, 29, 30]],
  ['far below, where nothing holds it', 0, '-7', [-7, 20, 30]],
  ['far above, where nothing holds it', 2, '900', [10, 20, 900]],
  ['at a broken number', 1, '12.5', undefined],
  ['at a word', 1, 'x', undefined],
])('a range ends %s', (_, place, text, ends) => {
  expect(bounds(moveBound(four, place, text))).toEqual(ends)
})

// The smallest gap is 0.5, which gives two decimals and a step of 0.01, so the bound stays within
// 3.21 and 10.89.
test('bounds that lie closer than whole numbers are told apart, and typed like that', () => {
  const close = [range('min', 3.2), range(3.2, 10.4), range(10.4, 10.9), range(10.9, 'max')]
  expect([decimalsOf(four), decimalsOf(close)]).toEqual([0, 2])
  const ends = ['10,55', '12', '1', 'x'].map((text) => bounds(moveBound(close, 1, text))?.[1])
  expect(ends).toEqual([10.55, 10.89, 3.21, undefined])
})

test('the next range begins where the one before ends, and both say so', () => {
  const [, second, third] = moveBound(four, 1, '25')!
  expect([second!.caption, third!.caption]).toEqual(['10 <= X < 25', '25 <= X < 30'])
})

// Six ranges leave four between 10 and 30, each 5 wide.
test.each([
  ['more', four, '6', [10, 15, 20, 25, 30]],
  ['fewer', four, '3', [10, 30]],
  ['out of two, which leave no room', [range('min', 10), range(10, 'max')], '4', [10, 11, 12]],
  ['too few', four, '2', undefined],
  ['a broken number', four, '3.5', undefined],
])('ranges are spread evenly: %s', (_, items, count, ends) => {
  expect(bounds(spreadRanges(items, count))).toEqual(ends)
})

test('there are never more ranges than can be told apart', () => {
  expect(spreadRanges(four, '10000000')).toHaveLength(32)
})
