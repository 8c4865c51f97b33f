/*
 * Checks how the ends of ranges are rounded and how the fineness of given breaks is found.
 */
import { expect, test } from 'vitest'
import { defaultStyle } from '@/engine/document/defaultStyle'
import { finenessOf, roundEnds, type ThemeItem } from './themeItem'

test('ranges end at round numbers, each time as near as can be, and none is left without room', () => {
  const plain = defaultStyle(0)
  const items = [1.24, 2.58, 4].map((end): ThemeItem => ({ visible: true, color: '#FF0000', plain, end }))
  items[0]!.start = 0.4
  // One list goes through all units, so each must start from the exact ends. Unit 10 would make
  // 1.24 a 0, below the start 0.4.
  const ends = [0.1, 1, 10, 0.5].map((unit) => {
    roundEnds(items, unit)
    return items.map(({ end }) => end)
  })
  expect(ends).toEqual([
    [1.2, 2.6, 4],
    [1, 3, 4],
    [1.24, 2.58, 4],
    [1, 2.5, 4],
  ])
})

test.each([
  [[10, 250], 1],
  [[0.3, 2.5], 0.1],
  [[1 / 3], 1e-8],
])('ranges divided at %j are as fine as %d', (breaks, fineness) => {
  expect(finenessOf(breaks)).toBe(fineness)
})
