/*
 * Begins to pick a destination, overwrites it as a tap would, then gives up and expects the
 * coordinates that pickRouteEnd had saved.
 */
import { expect, test } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { GLOBAL } from '@/utils/GLOBAL'
import { giveUpPicking, pickRouteEnd } from './pickRouteEnd'

test('whoever goes back without taking the tapped place keeps the end that was named', async () => {
  const calls = fakeService('OMap')
  Object.assign(GLOBAL, { STARTX: undefined, STARTY: undefined, ENDX: 10, ENDY: 50 })
  pickRouteEnd(false, true)
  Object.assign(GLOBAL, { ENDX: 11, ENDY: 51 })
  await giveUpPicking()
  expect([GLOBAL.STARTX, GLOBAL.ENDX, GLOBAL.ENDY]).toEqual([undefined, 10, 50])
  // The start has no coordinates, so markRouteEnds draws only the destination.
  expect(calls).toEqual([['clearPoint'], ['getEndPoint', 10, 50, false]])
})
