import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { shown } from '@/utils/toast'
import { arHere } from '../ar/arHere'
import { goOnWithNextLeg, guideForReal, guideInCamera, guideSimulated, legEnded } from './guidance'
import type { NavigationLeg } from './plannedRoute'

vi.mock('../ar/arHere', () => ({ arHere: vi.fn() }))

const head = { state: { show: true }, setVisible: vi.fn() }
const dialog = { setDialogVisible: vi.fn(), getState: () => ({ visible: false }), confirm: () => {} }
const leg = (isIndoor: boolean, hasNaved: boolean): NavigationLeg => ({
  startX: 1,
  startY: 2,
  endX: 3,
  endY: 4,
  datasourceName: 'Mall',
  isIndoor,
  hasNaved,
})

// GLOBAL outlives a test, so the handles and a mode that passes the guards are put back each time.
beforeEach(() => {
  vi.clearAllMocks()
  Object.assign(GLOBAL, { NAVIGATIONSTARTHEAD: head, changeRouteDialog: dialog })
  GLOBAL.CURRENT_NAV_MODE = 'OUTDOOR'
})

test('without a route nothing is hidden, and nobody is led', async () => {
  const calls = fakeService('OMap')
  GLOBAL.CURRENT_NAV_MODE = ''
  await guideSimulated()
  await guideForReal()
  await guideInCamera()
  // An empty mode makes each of the three return before it asks the service for anything.
  expect(calls).toEqual([])
  expect(head.setVisible).not.toHaveBeenCalled()
})

test('far from the roads of the route nobody is led along them, and the route stays', async () => {
  const calls = fakeService('OMap', {
    getCurrentLocation: () => ({ longitude: 10, latitude: 50 }),
    isInBounds: () => false,
  })
  await guideForReal()
  // Had guidance begun, outdoorNavigation would follow as a third call.
  expect(calls.map(([name]) => name)).toEqual(['getCurrentLocation', 'isInBounds'])
  expect(head.setVisible).not.toHaveBeenCalled()
})

test.each([
  ['OUTDOOR', ['ARNavigationView'], undefined],
  ['INDOOR', ['EnterDatumPoint', { type: 'ARNAVIGATION_INDOOR' }], 'arNavigation'],
] as const)('%s, the camera leads from where the device is known to be', async (mode, page, purpose) => {
  vi.mocked(arHere).mockResolvedValue(true)
  const navigate = vi.spyOn(NavigationService, 'navigate').mockReturnValue()
  // Outdoors this field isn't written, so a value left by another case would spoil the expected
  // undefined.
  GLOBAL.EnterDatumPointType = undefined
  GLOBAL.CURRENT_NAV_MODE = mode
  await guideInCamera()
  expect(navigate.mock.calls).toEqual([page])
  expect(GLOBAL.EnterDatumPointType).toBe(purpose)
})

test.each([
  [true, 1],
  [false, 0],
])('the second leg is simulated (%s) like the first', async (isSimulated, mode) => {
  // The mode isn't handed to goOnWithNextLeg; it reads isSimulated from isGuiding, and begin turns
  // true into 1 and false into 0.
  const calls = fakeService('OMap', { beginIndoorNavigation: () => true, isGuiding: () => ({ isSimulated }) })
  // The first leg is done and the second isn't, so legEnded offers the dialog instead of giving
  // the route up.
  GLOBAL.NAV_PARAMS = [leg(false, true), leg(true, false)]
  legEnded()
  expect(dialog.setDialogVisible).toHaveBeenCalledWith(true)
  await goOnWithNextLeg()
  expect(calls).toContainEqual(['indoorNavigation', mode])
  expect(GLOBAL.NAV_PARAMS.map(({ hasNaved }) => hasNaved)).toEqual([true, true])
  expect(GLOBAL.CURRENT_NAV_MODE).toBe('INDOOR')
})

test('a second leg without a way gives the route up, and says so', async () => {
  const calls = fakeService('OMap', { beginIndoorNavigation: () => false })
  GLOBAL.NAV_PARAMS = [leg(false, true), leg(true, false)]
  await goOnWithNextLeg()
  // clearPoint is the last step of giveUpRoute, which goOnWithNextLeg awaits after the failure.
  expect(calls.at(-1)).toEqual(['clearPoint'])
  expect([GLOBAL.NAV_PARAMS, GLOBAL.CURRENT_NAV_MODE]).toEqual([[], ''])
  // tellFailure isn't awaited, so the message is polled for.
  await expect.poll(() => shown.now().at(-1)?.text).toContain('Path analysis failed')
})
