/*
 * Checks each kind of chart by the shapes and colours it hands to the overlay, at a pixel of 1,
 * where cells are 32 wide. `drawn` shortens each item to its geometry type with a colour or a
 * text, in drawing order. A last test covers places related in a circle.
 */
import { expect, test } from 'vitest'
import { type ChartKind, chartKinds, linksOf } from './chartKinds'
import type { ChartLook, ChartPlace } from './types'

/**
 * Each colour differs, so the expected text shows which setting an item took its colour from.
 */
const look: ChartLook = {
  colors: { colors: ['#aaaaaa', '#bbbbbb', '#cccccc'], bounds: [], labels: [] },
  ...{ says: 'sum', foldColor: '#000001', unfoldColor: '#000002', childColor: '#000003' },
  ...{ endColor: '#000004', childSize: 3, lineWidth: 1, runner: 0 },
}
/**
 * Every call without `related` gets an array of its own, which the circle test relies on when it
 * pushes into it.
 */
const place = (x: number, value: number, related: ChartPlace[] = []): ChartPlace => ({
  ...{ at: [x, 0], value, related },
})

/** What is drawn: its shape and colour, or its words. */
const drawn = (kind: ChartKind, places: ChartPlace[], more: Partial<ChartLook> = {}) =>
  chartKinds[kind](places, { ...look, ...more }, 1).items.map(({ geometry, style, text }) =>
    [geometry.type, (style.fill ?? style.line ?? style.marker)?.color ?? text].join(' '),
  )

// In the first row x 1 and 2 share column 0 and sum to 9, while 40 lies in column 1 with 1: last
// colour and first. For density, 31 and 33 lie in neighbouring cells and each reach 2, but 200
// stays at 1.
test.each<[ChartKind, string, ChartPlace[], string[], Partial<ChartLook>?]>([
  ['grid', 'sums in cells', [place(1, 1), place(2, 8), place(40, 1)], ['Polygon #cccccc', 'Polygon #aaaaaa']],
  [
    'grid',
    'given bounds',
    [place(1, 5), place(40, 4)],
    ['Polygon #bbbbbb', 'Polygon #aaaaaa'],
    { colors: { ...look.colors, bounds: [5] } },
  ],
  ['grid', 'one value', [place(1, 5)], ['Polygon #cccccc']],
  [
    'density',
    'a neighbour in the next cell',
    [place(31, 1), place(33, 1), place(200, 1)],
    ['Point #cccccc', 'Point #cccccc', 'Point #aaaaaa'],
  ],
  [
    'clusters',
    'what lies close together',
    [place(1, 2.5), place(2, 4), place(200, 9)],
    ['Point #000001', 'Point 6.5', 'Point #000002'],
  ],
  [
    'relations',
    'a line and its ends',
    [place(0, 1, [place(9, 1)])],
    ['LineString #cccccc', 'Point #000003', 'Point #000004'],
  ],
  ['relations', 'nothing related', [place(0, 1)], ['Point #000004']],
])('%s: %s', (kind, _, places, expected, more) => {
  expect(drawn(kind, places, more)).toEqual(expected)
})

test('places that are related in a circle are followed once', () => {
  const [one, other] = [place(0, 1), place(9, 1)]
  one.related.push(other)
  other.related.push(one)
  // One link leads each way; the walk ends when it meets the first place again.
  expect(linksOf([one])).toHaveLength(2)
})
