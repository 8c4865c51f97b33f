/*
 * Checks both layouts with the wide tile in the first to the fourth place, comparing them as
 * nested lists of keys.
 */
import { expect, test } from 'vitest'
import { columnsOfTiles, rowsOfTiles } from './tileLayout'

const tiles = (keys: string) => keys.split(' ').map((key) => ({ key: key === 'AR' ? 'MAP_AR' : key }))
/**
 * Strips tiles to their bare keys, so that MAP_AR reads AR and the brackets alone show the
 * grouping.
 */
const shown = (layout: unknown) => JSON.stringify(layout).replaceAll(/\{"key":"(?:MAP_)?(\w+)"\}/g, '$1')

test.each([
  ['AR a b c d', '[[AR],[a,b],[c,d]]', '[[[AR],[a,b]],[[c],[d]]]'],
  ['a AR b c', '[[AR],[a,b],[c]]', '[[[a],[AR]],[[b,c],[]]]'],
  ['a b AR c', '[[a,b],[AR],[c]]', '[[[a],[b]],[[AR],[c]]]'],
  ['a b c AR', '[[a,b],[AR],[c]]', '[[[a],[b]],[[c],[AR]]]'],
])('%s stand upright as %s and across as %s', (keys, rows, columns) => {
  expect(shown(rowsOfTiles(tiles(keys)))).toBe(rows)
  expect(shown(columnsOfTiles(tiles(keys)))).toBe(columns)
})
