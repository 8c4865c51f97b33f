/*
 * Checks where labels and the like are anchored, for each shape of object and for shapes without
 * length or area, which fall back to their first vertex.
 */
import { expect, test } from 'vitest'
import type { Geometry } from '../geometry/types'
import { blockOf } from '../view/blockOf'
import { anchors } from './anchors'

/**
 * The bent line is 14 long, so its middle lies 7 along the first stretch. The horseshoe is cut at
 * y = 5, where its edges cross at x = 0, 4, 7 and 10; the stretch from 0 to 4 is the widest, hence
 * [2, 5].
 */
const cases: [name: string, geometry: Geometry, place: number[]][] = [
  ['a point', { type: 'Point', coordinates: [3, 4] }, [3, 4]],
  [
    'a line, half the way along',
    {
      type: 'LineString',
      coordinates: [
        [0, 0],
        [10, 0],
        [10, 4],
      ],
    },
    [7, 0],
  ],
  ['a line without a length', { type: 'LineString', coordinates: Array(2).fill([5, 5]) }, [5, 5]],
  [
    'a region like a horseshoe, whose middle lies outside',
    {
      type: 'Polygon',
      coordinates: [
        [
          ...[
            [0, 0],
            [10, 0],
            [10, 10],
            [7, 10],
          ],
          ...[
            [7, 2],
            [4, 2],
            [4, 10],
            [0, 10],
            [0, 0],
          ],
        ],
      ],
    },
    [2, 5],
  ],
  ['a region that has shrunk to a line', { type: 'Polygon', coordinates: [Array(4).fill([2, 3])] }, [2, 3]],
]

test.each(cases)('what is said of %s stands on it', (_, geometry, place) => {
  expect([...anchors(blockOf([{ geometry }]))]).toEqual(place)
})
