/*
 * Runs the collector against a faked service and a faked timer. The timer hands its listener to
 * `tick`, so a test can play a tick by hand and see from `tick` whether a track is running.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { OVCollectorType } from '@/engine/codes/OVCollectorType'
import { backgroundTimer } from '@/platform/backgroundTimer'
import { PositionError, type PositionErrorCode } from '@/platform/position'
import { fakeService } from './fakeService'
import { OCollector } from './OCollector'

let calls: unknown[][]
let tick: (() => void) | undefined
// The collector keeps its mode and track in module variables, so each test must begin by stopping
// what the last one left.
beforeEach(async () => {
  vi.spyOn(backgroundTimer, 'start').mockImplementation((listener) => {
    tick = listener
  })
  vi.spyOn(backgroundTimer, 'stop').mockImplementation(() => {
    tick = undefined
  })
  // This first fake takes the call made by `stopCollect`; the second one below starts with an
  // empty list.
  fakeService('OCollector')
  await OCollector.stopCollect()
  calls = fakeService('OCollector', { submit: () => true })
})

test('a track takes a position at once and with every tick, until it pauses', async () => {
  await OCollector.startCollect(OVCollectorType.LINE_GPS_PATH)
  tick?.()
  expect(calls).toEqual([['addGPSPoint'], ['addGPSPoint']])
  await OCollector.pauseCollect()
  expect(tick).toBeUndefined()
})

// The start isn't awaited, so the pause comes while the position is pending. The track must notice
// afterwards that it is no longer the current one.
test('a pause while the first position is awaited keeps the track from running on', async () => {
  const started = OCollector.startCollect(OVCollectorType.REGION_GPS_PATH)
  await OCollector.pauseCollect()
  await started
  expect(tick).toBeUndefined()
})

test.each<[PositionErrorCode, boolean]>([
  ['timeout', true],
  ['denied', false],
])('a track whose first position ends with "%s" goes on: %s', async (code, goesOn) => {
  // Only "denied" is thrown on before the timer starts; a timeout is swallowed and the timer runs.
  fakeService('OCollector', { addGPSPoint: () => Promise.reject(new PositionError(code, '')) })
  await OCollector.startCollect(OVCollectorType.LINE_GPS_PATH).catch(() => {})
  expect(tick !== undefined).toBe(goesOn)
})

// Undo and submit without a mode use the one from `initCollect`. Cancel doesn't: it sends its
// default, -1.
test('steps and submitting go by the mode that runs, and the next object begins in it', async () => {
  const mode = OVCollectorType.LINE_GPS_POINT
  await OCollector.initCollect(mode)
  await OCollector.undo()
  await OCollector.submit()
  await OCollector.cancel()
  expect(calls).toEqual([
    ['startCollect', mode],
    ['undo', mode],
    ['submit', mode],
    ['startCollect', mode],
    ['cancel', -1],
  ])
})

// An empty record gets all defaults, and the missing style becomes an empty text.
test('a target without a word goes into the guest account', async () => {
  await OCollector.setDataset({})
  const datasourcePath = '/Quorvi/User/Customer/Data/Datasource/'
  expect(calls).toEqual([
    ['setDataset', { datasourcePath, datasourceName: '', datasetName: '', datasetType: 1, style: '' }],
  ])
})
