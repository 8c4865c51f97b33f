/*
 * Runs a `Guide` on a fake clock with a hand-driven receiver and checks what its listeners and
 * devices are told. Each test gets a new guide with a 254.59 m outdoor way and no indoor one.
 * `hear` and `miss` are set when the receiver is watched, so a test must first call `start`
 * without simulation. `told` collects releases and endings in their order, while `last` holds the
 * newest report, which is null once a trip is over.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { type Fix, PositionError, type Position as Receiver } from '@/platform/position'
import type { Session } from '../../session'
import { createEvents } from '../../session/events'
import type { Way } from '../types'
import { type GuidanceReport, Guide } from './Guide'

/** East for 143 m, then north for 111 m; or on from there. */
const wayFrom = (north: number): Way => ({
  length: 254.59,
  steps: [
    {
      positions: [
        [10, north],
        [10.002, north],
      ],
      length: 143.39,
      road: 'Quay',
      turn: 3,
    },
    {
      positions: [
        [10.002, north],
        [10.002, north + 0.001],
      ],
      length: 111.2,
      road: 'Mole',
      turn: 12,
    },
  ],
})

let told: string[]
let last: GuidanceReport | null
let hear: (longitude: number, latitude: number, accuracy?: number) => void
let miss: () => void
let guide: Guide
/**
 * Shared by all tests and cleared by no hook here, so the check of its calls relies on no earlier
 * test going astray.
 */
const findAnew = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('document', Object.assign(new EventTarget(), { visibilityState: 'visible' }))
  told = []
  const position: Receiver = {
    current: () => new Promise(() => {}),
    watch(listener, onError) {
      hear = (longitude, latitude, accuracy = 5) => {
        // The clock moves first, so that each fix has a later time than the one before.
        vi.advanceTimersByTime(1000)
        listener({ longitude, latitude, accuracy, time: Date.now() } as Fix)
      }
      miss = () => onError(new PositionError('unavailable', 'In a tunnel'))
      return () => void told.push('receiver off')
    },
  }
  // Without a view nothing is drawn or followed, which leaves reports and devices to check.
  const session = { events: createEvents(), view: null } as Partial<Session> as Session
  guide = new Guide(
    session,
    { indoor: null, outdoor: wayFrom(50) },
    {
      position,
      keepScreenOn: () => () => void told.push('screen free'),
      findAnew,
      showFloor: () => {},
    },
  )
  Object.assign(guide.listeners, {
    report(report: GuidanceReport | null) {
      last = report
    },
    arrived: () => told.push('arrived'),
    stopped: () => told.push('stopped'),
  })
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a simulated trip tells each turn, and arrives', () => {
  guide.start('outdoor', true)
  vi.advanceTimersByTime(5000)
  // 50 beats of 100 ms at 15 m/s make 75 m, and 143.39 - 75 = 68.39. It is near because six
  // seconds at this speed cover 90 m.
  expect(last).toMatchObject({ turn: 3, road: 'Mole', isNear: true, toTurn: expect.closeTo(68.39) })
  vi.advanceTimersByTime(20_000)
  expect(told).toEqual(['screen free', 'arrived'])
  expect([last, guide.kind]).toEqual([null, undefined])
})

test('whoever stops has not arrived, and can begin again', () => {
  guide.start('outdoor', false)
  guide.stop()
  // No trip is left to end, so this must not add a second "stopped".
  guide.stop()
  expect(told).toEqual(['receiver off', 'screen free', 'stopped'])
  guide.start('outdoor', true)
  expect(last).toMatchObject({ turn: 3, rest: expect.closeTo(254.59) })
})

test('a lost position is told until there is one again', () => {
  guide.start('outdoor', false)
  hear(10.001, 50)
  miss()
  expect(last).toMatchObject({ trouble: 'silent', toTurn: expect.closeTo(71.7, 0) })
  hear(10.0012, 50, 300)
  expect(last?.trouble).toBe('rough')
  hear(10.0012, 50)
  expect(last).toMatchObject({ trouble: undefined, toTurn: expect.closeTo(57.4, 0) })
})

test('after a locked screen the last position counts no more', () => {
  guide.start('outdoor', false)
  hear(10.001, 50)
  // Moves the clock without running timers, so it is the look at the screen that reports the
  // silence.
  vi.setSystemTime(Date.now() + 60_000)
  document.dispatchEvent(new Event('visibilitychange'))
  expect(last?.trouble).toBe('silent')
  hear(10.002, 50.0003)
  expect(last).toMatchObject({ trouble: undefined, turn: 12 })
})

test('whoever leaves the way is led along another one', async () => {
  findAnew.mockResolvedValue(wayFrom(50.002))
  guide.start('outdoor', false)
  hear(10.001, 50)
  for (let n = 0; n < 5; n++) hear(10.001, 50.002)
  expect(last?.trouble).toBe('astray')
  // Several fixes may be astray, but within 15 s another way is asked for once.
  expect(findAnew.mock.calls).toEqual([['outdoor', [10.001, 50.002]]])
  // Lets the promise of the new way settle, so that the next fix is measured against that way.
  await vi.advanceTimersByTimeAsync(0)
  hear(10.0015, 50.002)
  expect(last).toMatchObject({ trouble: undefined, toTurn: expect.closeTo(35.8, 0) })
})

test('without a way there is nothing to begin', () => {
  expect(() => guide.start('indoor', true)).toThrow('No way')
  expect(guide.kind).toBeUndefined()
})
