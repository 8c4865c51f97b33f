/*
 * Fills the floors, a coordinate and the mode, then expects forgetRoute to empty them, as
 * setRouteEnd writes undefined over whatever it isn't given.
 */
import { expect, test } from 'vitest'
import { GLOBAL } from '@/utils/GLOBAL'
import { forgetRoute } from './plannedRoute'

test('the next route begins on no floor of the last one', () => {
  Object.assign(GLOBAL, { STARTPOINTFLOOR: 'F1', ENDPOINTFLOOR: 'F2', ENDX: 10, CURRENT_NAV_MODE: 'INDOOR' })
  forgetRoute()
  expect(GLOBAL).toMatchObject({
    STARTPOINTFLOOR: undefined,
    ENDPOINTFLOOR: undefined,
    ENDX: undefined,
    CURRENT_NAV_MODE: '',
    NAV_PARAMS: [],
  })
})
