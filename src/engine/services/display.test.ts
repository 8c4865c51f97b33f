/*
 * Tests the display operations on a real session, with a faked data service, map view and position
 * receiver. The view's mocks record where the map was told to go, while the one layer's extent
 * comes from a variable that tests may change. Each test gets a new session, view first and
 * operations after it. Fixed colours and the magnifier are checked through the operations' own
 * getters and the session's state.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { switchReceiver } from '@/platform/position'
import type { Remote } from '@/platform/worker/channel'
import { FixColorMode } from '../codes/FixColorMode'
import type { DataService } from '../data/types'
import { newLayer } from '../document/newLayer'
import { newMap } from '../document/newMap'
import { wgs84 } from '../geometry/crs'
import { localPlane } from '../geometry/localPlane'
import type { Bounds } from '../geometry/types'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import type { DrawnMap } from '../view/types'
import { createDisplayOperations } from './display'

const moveTo = vi.fn()
const set = vi.fn()
const follow = vi.fn()
const fit = vi.fn()
/**
 * Answers the same map point for whatever pixel is asked.
 */
const toMap = () => [3010, 2020]
const drawn = { moveTo, follow, fit, set, toMap, scale: () => 10_000, show() {}, setOverlay() {} }
const view = drawn as unknown as DrawnMap

const valley = { left: 116, bottom: 39, right: 117, top: 40 }
/**
 * Read each time the faked dataset is asked for, so a test can still set another extent after the
 * setup.
 */
let bounds: Bounds
let session: Session
let display: ReturnType<typeof createDisplayOperations>
beforeEach(async () => {
  vi.clearAllMocks()
  bounds = valley
  const data = { openDatasource: async () => {}, dataset: async () => ({ bounds, crs: wgs84 }) }
  session = createSession(data as unknown as Remote<DataService>)
  await session.openDatasource('Field', '/Field.pqb')
  const map = newMap('Harbour')
  session.replace({ ...map, layers: [newLayer(map, 'Field', { name: 'Docks', type: 5 })] })
  session.setView(view)
  display = createDisplayOperations(session)
})
// The receiver is shared by the whole module, so a faked position would otherwise carry over into
// the next test.
afterEach(() => switchReceiver())

const standAt = (longitude: number, latitude: number) =>
  switchReceiver({
    current: async () => ({ longitude, latitude, accuracy: 1, time: 0 }),
    watch: () => () => {},
  })

// Callers give a scale as a fraction, the view takes its denominator: 1/25,000 becomes 25,000.
// Zero has none, so the view must not be touched.
test.each([
  ['zooms in', () => display.zoom(2), true, { zoom: 2 }],
  ['zooms out', () => display.zoom(0.5), true, { zoom: 0.5 }],
  ['takes a scale as a fraction', () => display.setScale(1 / 25_000), true, { scale: 25_000 }],
  ['refuses a scale that is none', () => display.setScale(0), false, undefined],
])('%s', async (_, call, answer, target) => {
  expect(await call()).toBe(answer)
  if (target) expect(moveTo).toHaveBeenCalledWith(target)
  else expect(moveTo).not.toHaveBeenCalled()
})

test('goes to the device only where the map has something', async () => {
  standAt(116.39, 39.9)
  expect(await display.moveToCurrent()).toBe(true)
  const [place, anew] = follow.mock.lastCall!
  // The map counts in Web Mercator metres: 116.39° × 111,319.491 m is about 12,956,476.
  expect([place.map(Math.round), anew]).toEqual([[12_956_476, 4_851_421], true])
  standAt(2.35, 48.86)
  expect(await display.moveToCurrent()).toBe(false)
  expect(follow).toHaveBeenCalledTimes(1)
})

test('an island on both sides of the edge of the world is no ring around the earth', async () => {
  // The right edge runs on past 180 instead of wrapping to -179.6. The device at -179.7 is the
  // same as 180.3 and so lies inside, while 0 doesn't.
  bounds = { left: 177, bottom: -18, right: 180.4, top: -16 }
  standAt(-179.7, -17)
  expect(await display.moveToCurrent()).toBe(true)
  standAt(0, -17)
  expect(await display.moveToCurrent()).toBe(false)
  await display.viewEntire()
  const [{ left, right }] = fit.mock.lastCall!
  // Dividing by the metres of one degree shows that the view gets the narrow strip from 177 to
  // 180.4, not the long way round.
  expect([left, right].map((x) => x / 111_319.491)).toEqual([expect.closeTo(177), expect.closeTo(180.4)])
})

test('on a plane of its own a map tells its own numbers, and the device is nowhere', async () => {
  session.change((map) => ({ ...map, crs: localPlane([3000, 2000]) }))
  const touched = await display.pixelPointToMap({ x: 1, y: 1 })
  expect(touched).toEqual({ x: 3010, y: 2020 })
  // The numbers read from the map must work unchanged as a target, with no conversion to degrees
  // in between.
  expect(await display.moveToPoint(touched)).toBe(true)
  expect(moveTo).toHaveBeenCalledWith({ center: [3010, 2020] })
  expect(await display.isOnEarth()).toBe(false)
  standAt(116.39, 39.9)
  expect(await display.moveToCurrent()).toBe(false)
})

test('colours that were tried out go or stay, and saved ones outlive the opening of the map', async () => {
  const { FCM_LB } = FixColorMode
  await display.updateMapFixColorsMode(FCM_LB, 30)
  await display.updateMapFixColorsMode(FCM_LB, 250)
  // 250 is cut to the upper limit of 100.
  expect(await display.getMapFixColorsModeValue(FCM_LB)).toBe(100)
  // True drops what was tried out and returns to the saved value, still 0 here. False, further
  // down, keeps it, so a later true finds 40 as the saved value.
  await display.resetMapFixColorsModeValue(true)
  expect(await display.getMapFixColorsModeValue(FCM_LB)).toBe(0)
  expect(session.modified).toBe(false)

  await display.updateMapFixColorsMode(FCM_LB, 40)
  await display.resetMapFixColorsModeValue(false)
  await display.resetMapFixColorsModeValue(true)
  expect(await display.getMapFixColorsModeValue(FCM_LB)).toBe(40)

  await display.updateMapFixColorsMode(FCM_LB, 50)
  // Opening a map ends the trial. The reset after it must not bring back the 40 from before.
  session.replace(session.document)
  await display.resetMapFixColorsModeValue(true)
  expect(await display.getMapFixColorsModeValue(FCM_LB)).toBe(50)
})

test('drafts take the colours that callers have packed', async () => {
  // Red, half transparent, as Android packs it.
  await display.setMapControlStyle({
    objectColor: (127 << 24) | 0xff0000,
    objectWidth: 2,
    nodeColor: -65536,
    nodeSize: 1,
  })
  expect(set.mock.lastCall![0]).toMatchObject({
    draft: { line: { color: '#FF0000', width: 2 } },
    handle: { color: '#FF0000' },
  })
})

test('the magnifier stays as the user has set it when another map is opened', async () => {
  await display.setIsMagnifierEnabled(true)
  session.replace(newMap('Town'))
  expect(await display.isMagnifierEnabled()).toBe(true)
  // The setting belongs to the session, not to the document, so it neither marks the map as
  // changed nor adds a step to undo.
  expect([session.modified, session.history.count]).toEqual([false, 0])
})
