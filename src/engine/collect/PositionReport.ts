import type { PositionErrorCode } from '@/platform/position'

/** What the device has told of a collection under way. */
export interface PositionReport {
  /** Positions that were taken, and how often the way between two of them is unknown. */
  count: number
  gaps: number
  /** The last one that was taken. */
  last?: { time: number; accuracy: number }
  /** Why the device's latest answer was none that could be taken. */
  trouble?: PositionErrorCode
  /** Metres around that answer, when it was too rough. */
  accuracy?: number
  /** Since when, in ms since 1970, the device's files lack some of them. */
  behindSince?: number
}
