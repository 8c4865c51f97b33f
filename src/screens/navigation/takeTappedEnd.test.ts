/*
 * Takes a tapped start twice: without coordinates in GLOBAL the answer is false, with them true.
 */
import { expect, test } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { GLOBAL } from '@/utils/GLOBAL'
import { takeTappedEnd } from './takeTappedEnd'

test('an end is called by its numbers, and lies on the floor where it was tapped', async () => {
  fakeService('OMap', { getCurrentFloorID: () => 'F1' })
  expect(await takeTappedEnd(true)).toBe(false)
  Object.assign(GLOBAL, { STARTX: 12.5, STARTY: 3, STARTPOINTFLOOR: 'F3', ENDPOINTFLOOR: 'F2' })
  expect(await takeTappedEnd(true)).toBe(true)
  // F1 from the service replaces the start's F3, and the destination keeps F2.
  expect(GLOBAL).toMatchObject({
    ...{ STARTNAME: 'Start Point(12.500000,3.000000)', STARTPOINTFLOOR: 'F1', ENDPOINTFLOOR: 'F2' },
  })
})
