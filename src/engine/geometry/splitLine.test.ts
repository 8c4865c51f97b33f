/*
 * Checks cutting a line at a place or by another line, trimming it, and extending it to a base
 * line. Results are compared as short texts, with positions parted by spaces and lines by bars, so
 * a failure shows the wrong corner at once.
 */
import { describe, expect, test } from 'vitest'
import { extendLine } from './extendLine'
import { splitLine } from './splitLine'
import { splitLineByLine } from './splitLineByLine'
import { trimLine } from './trimLine'
import type { Line, Position } from './types'

const bent: Line = [
  [0, 0],
  [10, 0],
  [10, 10],
]

/** "0,0 5,0 | 5,0 10,0" */
const text = (lines: Line[]) => lines.map((line) => line.map(String).join(' ')).join(' | ')

// The cut falls on the nearest place of the line, not on the one asked for: [14, 3] cuts at 10,3.
// Behind the end the nearest place is the last vertex, which cuts nothing off.
test.each<[string, Position, string]>([
  ['in the middle of a segment', [5, 0], '0,0 5,0 | 5,0 10,0 10,10'],
  ['at a vertex, without doubling it', [10, 0], '0,0 10,0 | 10,0 10,10'],
  ['beside the line', [14, 3], '0,0 10,0 10,3 | 10,3 10,10'],
  ['at the start', [0, 0], '0,0 10,0 10,10'],
  ['behind the end', [10, 12], '0,0 10,0 10,10'],
])('splits %s', (_, at, parts) => {
  expect(text(splitLine(bent, at))).toBe(parts)
})

describe('a line meets another', () => {
  const across: Line = [
    [-5, 5],
    [20, 5],
  ]
  // Meets `across` twice, at 0,5 and 5,5, so it falls into three parts.
  const zigzag: Line = [
    [0, 0],
    [0, 10],
    [5, 10],
    [5, 0],
  ]
  // Each row holds a function, so the work runs inside its own test. When trimming, the touched
  // place picks the part that goes: [10, 9] lies beyond the crossing at 10,5, and [3, 11] is
  // nearest to the top between both crossings. When extending, the last position picks the end:
  // from 1,2 the line runs up to y = 5, while at 1,1 it points down, away from the base.
  test.each<[string, () => Line[], string]>([
    ['cut at every crossing', () => splitLineByLine(zigzag, across), '0,0 0,5 | 0,5 0,10 5,10 5,5 | 5,5 5,0'],
    [
      'cut once where the knife goes through a vertex',
      () =>
        splitLineByLine(bent, [
          [5, 5],
          [15, -5],
        ]),
      '0,0 10,0 | 10,0 10,10',
    ],
    ['whole when nothing crosses', () => splitLineByLine(zigzag, [bent[2], [10, 20]]), text([zigzag])],
    ['without the end that was touched', () => trimLine(bent, [across], [10, 9], 0.01), '0,0 10,0 10,5'],
    [
      'without the middle that was touched',
      () => trimLine(zigzag, [across], [3, 11], 0.01),
      '0,0 0,5 | 5,5 5,0',
    ],
    [
      'on to the base line',
      () => [
        extendLine(
          [
            [1, 1],
            [1, 2],
          ],
          across,
          [1, 2],
        ),
      ],
      '1,1 1,2 1,5',
    ],
    [
      'not further when its end looks the other way',
      () => [
        extendLine(
          [
            [1, 1],
            [1, 2],
          ],
          across,
          [1, 1],
        ),
      ],
      '1,1 1,2',
    ],
  ])('%s', (_, work, parts) => {
    expect(text(work())).toBe(parts)
  })

  test('cut although it has more vertices than a function takes as arguments', () => {
    const coast = Array.from({ length: 200_000 }, (_, x): Position => [x, x % 2])
    const parts = splitLineByLine(coast, [
      [150_000.5, -1],
      [150_000.5, 2],
    ])
    // The first part has vertices 0 to 150,000 and the cut, 150,002 in all. The second has the cut
    // and the other 49,999.
    expect(parts.map(({ length }) => length)).toEqual([150_002, 50_000])
  })
})
