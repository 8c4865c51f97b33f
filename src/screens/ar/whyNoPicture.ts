/*
 * Turns a fault code of the AR state into a sentence in the user's language; only a denied motion
 * sensor is worded differently on iOS.
 */
import type { ArState } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { platform } from '@/platform/platform'

/** What the user is told when nothing can stand in the camera's picture. */
export function whyNoPicture(fault: NonNullable<ArState['fault']>): string {
  const texts = words().Application
  const reasons = {
    camera_missing: texts.AR_CAMERA_MISSING,
    camera_denied: texts.CAMERA_DENIED,
    camera_busy: texts.CAMERA_BUSY,
    motion_missing: texts.NO_MOTION_SENSORS,
    motion_denied: platform.os === 'ios' ? texts.MOTION_ON_APPLE : texts.MOTION_DENIED,
    ar_untouched: texts.AR_UNTOUCHED,
    ar_ended: texts.AR_ENDED,
    ar_no_graphics: texts.AR_NO_GRAPHICS,
    ar_not_here: texts.PART_NOT_HERE,
  }
  // Each fault code needs an entry above, or the type check fails at this lookup.
  return reasons[fault]
}
