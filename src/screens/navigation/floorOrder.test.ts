/*
 * Sorts a shuffled list in which plain text order, run downwards, would put F2 before F10.
 */
import { expect, test } from 'vitest'
import { floorOrder } from './floorOrder'

test('floors stand as in the building, basements below from the top down', () => {
  const floors = ['B2', 'F1', 'B1', 'F10', 'F2'].map((name) => ({ name }))
  expect(floors.sort(floorOrder).map(({ name }) => name)).toEqual(['F10', 'F2', 'F1', 'B1', 'B2'])
})
