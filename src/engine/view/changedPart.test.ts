/*
 * Checks which rectangle of a picture `changedPart` reports when overlay items come or are
 * replaced. Small helpers build the items before and after, and `blockOf` turns them into the
 * blocks that are compared.
 */
import { expect, test } from 'vitest'
import type { Position } from '../geometry/types'
import { blockOf } from './blockOf'
import { changedPart } from './changedPart'
import type { OverlayItem } from './types'

/**
 * With this centre and resolution, screen x equals map x and screen y is map y negated, so the
 * numbers in the cases are screen positions.
 */
const camera = { center: [500, -500], resolution: 1, rotation: 0, width: 1000, height: 1000 }
const marker = { symbol: 0, size: 1, color: '#000000', angle: 0, opacity: 1 }
const usual = { marker } as Parameters<typeof changedPart>[2]

/** Places are told as on the screen: right and down. */
const at = (x: number, y: number): Position => [x, -y]
const line = (...coordinates: Position[]): OverlayItem[] => [
  { geometry: { type: 'LineString', coordinates }, style: { line: {} as never } },
]
/**
 * The first position closes the ring again, so a new corner also moves the closing edge.
 */
const region = (...ring: Position[]): OverlayItem[] => [
  { geometry: { type: 'Polygon', coordinates: [[...ring, ring[0]!]] }, style: {} },
]
const mark = (x: number, y: number): OverlayItem[] => [
  { geometry: { type: 'Point', coordinates: at(x, y) }, style: { marker } },
]
const walked = [at(100, 100), at(900, 100), at(900, 500)]

// The track goes on from its last shared position 900, 500 to 880, 500; a reach of 50 around both
// gives 830 to 950 and 450 to 550. Another style leaves no shared beginning, so the whole line
// counts, and a text makes it the whole picture.
test.each<[string, OverlayItem[] | undefined, OverlayItem[] | undefined, number[] | null]>([
  ['a track that goes on', line(...walked), line(...walked, at(880, 500)), [830, 450, 950, 550]],
  ['a track that goes on within a pixel', line(...walked), line(...walked, at(900.1, 500)), null],
  ['a track that lost its last step', line(...walked, at(880, 500)), line(...walked), [830, 450, 950, 550]],
  ['a region that grows', region(...walked), region(...walked, at(300, 500)), [50, 50, 950, 550]],
  ['a mark that moves', mark(200, 200), mark(210, 200), [150, 150, 260, 250]],
  ['a mark that hardly moves', mark(200, 200), mark(200.1, 200), null],
  ['a mark that moves out of sight', mark(2000, 200), mark(2010, 200), null],
  ['a mark that comes', undefined, mark(200, 200), [150, 150, 250, 250]],
  [
    'a line in another colour',
    line(...walked),
    line(...walked).map((item) => ({ ...item, style: {} })),
    [50, 50, 950, 550],
  ],
  [
    'a line that gets a name',
    line(...walked),
    line(...walked).map((item) => ({ ...item, text: 'A' })),
    [0, 0, 1000, 1000],
  ],
])('%s is painted anew there alone', (_, before, after, part) => {
  const shown = (items?: OverlayItem[]) => items && { items, block: blockOf(items) }
  expect(changedPart(shown(before), shown(after), usual, camera)).toEqual(part)
})
