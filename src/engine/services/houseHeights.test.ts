/*
 * Checks which height is offered first for given field names, and how many are offered in all.
 */
import { expect, test } from 'vitest'
import { plainField } from '../data/plainField'
import { houseHeights } from './houseHeights'

const [double, text] = [7, 10] as const

test.each([
  ['a height before floors', ['floors', 'roof_height'], { height: 'roof_height' }],
  ['floors of three metres', ['year', 'Floors'], { height: 'Floors', floorHeight: 3 }],
  ['ten metres', ['year'], { height: 10 }],
])('houses stand by %s', (_, names, likeliest) => {
  // The text field is called a height and comes first, yet must not be offered: only numbers
  // count.
  const fields = [plainField('height of the door', text), ...names.map((name) => plainField(name, double))]
  const offered = houseHeights(fields)
  expect(offered[0]).toEqual(likeliest)
  expect(offered).toHaveLength(names.length + 1)
})
