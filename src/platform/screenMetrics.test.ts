/*
 * Checks the layout arithmetic on fixed shapes and variants spread from them. The expected numbers
 * follow from shape and orientation alone, so no window or platform is stubbed.
 */
import { expect, test } from 'vitest'
import {
  headerHeight,
  heightFor,
  isNotched,
  paddingBottom,
  paddingHorizontal,
  pageBesideMapWidth,
  type ScreenShape,
  scaledSize,
  scaledText,
  widthFor,
} from './screenMetrics'

const tablet: ScreenShape = { width: 1280, height: 800, pixelRatio: 2, os: 'android', isTabletDevice: true }
const phone: ScreenShape = { width: 390, height: 844, pixelRatio: 3, os: 'ios', isTabletDevice: false }
const smallPhone: ScreenShape = { ...phone, width: 375, height: 667 }

// The factor changes its rule at 700, 800 and 1000. 994 rounds to 99 hundredths, so 1000 × 7 × 99
// / 1000 = 693; 35 units give exactly 24.5, which must round up to 25.
test.each([
  [640, 100, 53],
  [699, 100, 53],
  [700, 100, 56],
  [750, 100, 56],
  [900, 100, 63],
  [994, 1000, 693],
  [1000, 1000, 700],
  [1280, 60, 42],
  [1280, 35, 25],
])('on a window whose longer side is %i, %i design units are %i', (side, design, expected) => {
  expect(scaledSize(design, { ...tablet, width: side, height: 300 })).toBe(expected)
  expect(scaledSize(design, { ...tablet, width: 300, height: side })).toBe(expected)
})

test('text is larger on iOS and keeps its fractions', () => {
  // 22 × 7 × 100 / 1000, not rounded; iOS takes 8 in place of 7.
  expect(scaledText(22, tablet)).toBe(15.4)
  expect(scaledText(20, { ...tablet, os: 'ios' })).toBe(16)
})

test('width and height follow the orientation asked for, whichever way the window stands', () => {
  const sides = (orientation?: string) => [widthFor(phone, orientation), heightFor(phone, orientation)]
  expect(sides()).toEqual([390, 844])
  expect(sides('LANDSCAPE-LEFT')).toEqual([844, 390])
  expect(sides('PORTRAIT')).toEqual([390, 844])
})

// A longer side of 844 gives 84 hundredths: 58.8 makes a header of 59 upright, 35.28 one of 35
// across. The phone without a notch gets 53 plus the 20 of IOS_TOP.
test.each([
  ['notched phone', phone, 'PORTRAIT', 59, 35, [0, 0]],
  ['notched phone', phone, 'LANDSCAPE-RIGHT', 35, 0, [0, 35]],
  ['notched phone', phone, 'LANDSCAPE-LEFT', 35, 0, [35, 0]],
  ['phone without a notch', smallPhone, 'PORTRAIT', 73, 0, [0, 0]],
  ['Android tablet', tablet, 'PORTRAIT', 70, 0, [0, 0]],
])('insets of a %s: %o, %s', (_, shape, orientation, header, bottom, [paddingLeft, paddingRight]) => {
  expect(headerHeight(shape, orientation)).toBe(header)
  expect(paddingBottom(shape, orientation)).toBe(bottom)
  expect(paddingHorizontal(shape, orientation)).toEqual({ paddingLeft, paddingRight })
})

test('a tablet has no notch, in a window of the size of a phone either', () => {
  expect(isNotched({ ...phone, isTabletDevice: true })).toBe(false)
})

// 800 to 400 is 2, past the limit of 1.8, so the page gets 0.45 of the width; 600 to 400 is 1.5,
// so 0.6. Both come to 360.
test.each([
  ['tablet', tablet, 'LANDSCAPE', 576],
  ['long phone', { ...phone, width: 800, height: 400 }, 'LANDSCAPE-LEFT', 360],
  ['short phone', { ...phone, width: 600, height: 400 }, 'LANDSCAPE', 360],
  ['small window of a tablet', { ...tablet, width: 500, height: 400 }, 'LANDSCAPE', 300],
  ['tablet', { ...tablet, width: 800, height: 1280 }, 'PORTRAIT', 800],
])('the page beside the map on a %s', (_, shape, orientation, width) => {
  expect(pageBesideMapWidth(shape, orientation)).toBeCloseTo(width)
})
