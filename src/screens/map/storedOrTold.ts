import { words } from '@/language'
import { Toast } from '@/utils/toast'

/** Who taps a button twice does so within so many milliseconds. */
const twice = 2000
/** When something was stored last, in ms since 1970. */
let storedAt = 0

/** What an object needs to be one. */
export function whatLacks(kind: 'point' | 'line' | 'region'): string {
  const { POINT_UNPLACED, LINE_TOO_SHORT, REGION_TOO_FLAT } = words().Application
  return { point: POINT_UNPLACED, line: LINE_TOO_SHORT, region: REGION_TOO_FLAT }[kind]
}

/** Passes on whether something was stored, and says what lacks if not. A second tap finds nothing left and needs no answer. */
export function storedOrTold(isStored: boolean, kind: 'point' | 'line' | 'region'): boolean {
  if (isStored) storedAt = Date.now()
  else if (Date.now() - storedAt > twice) Toast.show(whatLacks(kind))
  return isStored
}
