/*
 * Checks the status text of a collection and its warning flag against a fixed clock of 1e12 ms, so
 * that ages don't depend on when the test runs.
 */
import { expect, test } from 'vitest'
import type { PositionReport } from '@/bridge/EngineBridge'
import { positionText } from './positionText'

const report = (seconds: number, more: Partial<PositionReport> = {}): PositionReport => ({
  count: 7,
  gaps: 0,
  last: { time: 1e12 - seconds * 1000, accuracy: 4.2 },
  ...more,
})

// An age of 40 s exceeds the 15 s limit, yet warns only while recording. Being 40 s behind with
// writing exceeds 5 s and displaces the missing signal.
test.each<[PositionReport, boolean, string, boolean]>([
  [report(2), true, 'Positions: 7 · 2 sec. ago · ±4 m', false],
  [report(40), true, 'Positions: 7 · 40 sec. ago · ±4 m · No signal', true],
  [report(40, { behindSince: 1e12 - 40_000 }), true, '±4 m · Failed to Save', true],
  [report(200), false, 'Positions: 7 · 3 min. ago · ±4 m', false],
  [report(9, { gaps: 1, trouble: 'inexact', accuracy: 480 }), true, 'Gaps: 1 · Too inexact now ±480 m', true],
  [{ count: 0, gaps: 0, trouble: 'denied' }, true, 'Positions: 0 · Please open Location Service', true],
])('%j, recording: %s', (given, isRecording, expected, isBad) => {
  const { text, isBad: isWarning } = positionText(given, isRecording, 1e12)
  expect(text.replace(/[\u2066\u2069]/g, '')).toContain(expected)
  expect(isWarning).toBe(isBad)
})
