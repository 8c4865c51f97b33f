import type { PositionReport } from '@/bridge/EngineBridge'
import { words } from '@/language'

/** Older than this, in ms, the last position says that something is wrong. */
const late = 15_000
/** So long, in ms, the device's files may take. */
const timeToWrite = 5000

/** How many positions a collection has, how old and how exact the last one is, and what is wrong. */
export function positionText(report: PositionReport, isRecording: boolean, now = Date.now()) {
  const { Application, Prompt } = words()
  const { count, gaps, last, trouble, accuracy, behindSince } = report
  const age = last ? Math.max(0, now - last.time) : 0
  const isLate = isRecording && age > late
  const reasons = {
    denied: Prompt.OPEN_LOCATION,
    inexact: `${Application.ROUGH_POSITIONS} ${metres(accuracy)}`,
    unavailable: Application.NO_SIGNAL,
    timeout: Application.NO_SIGNAL,
  }
  const isUnsafe = behindSince !== undefined && now - behindSince > timeToWrite
  const signal = trouble ? reasons[trouble] : isLate && Application.NO_SIGNAL
  const reason = isUnsafe ? Prompt.SAVE_FAILED : signal
  const parts = [
    `${Application.POSITIONS} ${count}`,
    last && ago(age),
    last && metres(last.accuracy),
    gaps > 0 && `${Application.POSITION_GAPS} ${gaps}`,
    reason,
  ]
  return { text: parts.filter(Boolean).join(' · '), isBad: Boolean(reason) }
}

/** Set apart, so that the signs keep their order in every direction of writing. */
export const metres = (length = 0) => `\u2066±${length < 1 ? length.toFixed(2) : Math.round(length)} m\u2069`

function ago(age: number): string {
  const language = globalThis.document?.documentElement.lang || 'en'
  const words = new Intl.RelativeTimeFormat(`${language}-u-nu-latn`, { style: 'short' })
  const seconds = Math.round(age / 1000)
  if (seconds < 60) return words.format(-seconds, 'second')
  const minutes = Math.floor(seconds / 60)
  return minutes < 60 ? words.format(-minutes, 'minute') : words.format(-Math.floor(minutes / 60), 'hour')
}
