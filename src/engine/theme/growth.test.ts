/*
 * Pins each growth mode against a whole of 99.
 */
import { expect, test } from 'vitest'
import { grown } from './growth'

test('sizes grow as their mode says, from nothing at 0 to one at the base', () => {
  const sizes = (value: number) =>
    (['constant', 'logarithm', 'squareRoot'] as const).map((growth) =>
      Number(grown(value, 99, growth).toFixed(3)),
    )
  // For 9: 9 / 99 = 0.091, ln 10 / ln 100 = 0.5, 3 / √99 = 0.302.
  expect([sizes(0), sizes(99), sizes(9), sizes(-9)]).toEqual([
    [0, 0, 0],
    [1, 1, 1],
    [0.091, 0.5, 0.302],
    [-0.091, -0.5, -0.302],
  ])
})
