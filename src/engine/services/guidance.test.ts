/*
 * Starts outdoor guidance on a way of one step, sets the floor in view and stops again, then
 * checks that IS_FLOOR_HIDDEN was sent once, with that floor.
 */
import { expect, test, vi } from 'vitest'
import type { Position } from '@/platform/position'
import { EventConst } from '../codes/EventConst'
import { floorsOf } from '../roads/Floors'
import type { Way } from '../roads/types'
import type { Session } from '../session'
import { createEvents } from '../session/events'
import { createGuidanceOperations } from './guidance'

test('the building at the end of a way outdoors shows its floors as soon as nobody is led any more', async () => {
  vi.stubGlobal('document', new EventTarget())
  const session = {
    events: createEvents(),
    view: null,
    onDocument: () => () => {},
  } as Partial<Session> as Session
  const outdoor: Way = {
    length: 72,
    steps: [
      {
        positions: [
          [10, 50],
          [10.001, 50],
        ],
        length: 72,
        road: '',
        turn: 12,
      },
    ],
  }
  // The position never arrives, so the guidance can't move along the way or end by itself: only
  // stopGuide ends it.
  const position: Position = { current: () => new Promise(() => {}), watch: () => () => {} }
  const guidance = createGuidanceOperations(
    session,
    { indoor: null, outdoor },
    { position, keepScreenOn: () => () => {}, findAnew: async () => null },
  )
  const heard: [string, boolean][] = []
  session.events.on(EventConst.IS_FLOOR_HIDDEN, async ({ currentFloorID }) => {
    heard.push([currentFloorID, (await guidance.isGuiding()).isOutdoorGuiding])
  })
  await guidance.outdoorNavigation(0)
  floorsOf(session).shown = 'F1'
  await guidance.stopGuide()
  vi.unstubAllGlobals()
  // The listener awaits isGuiding before it notes anything, hence the polling. False shows that
  // the guide had already stopped by then.
  await expect.poll(() => heard).toEqual([['F1', false]])
})
