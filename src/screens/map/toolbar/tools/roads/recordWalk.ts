import { OCollector, OVCollectorType } from '@/bridge/EngineBridge'
import { giveUpSearches, searchPosition } from '../collection/searchPosition'
import { watchTrack } from '../collection/watchTrack'

const walk = OVCollectorType.LINE_GPS_PATH

/**
 * Takes the device's position now and every two seconds, also in the background. `show` follows as soon as that is under
 * way. False: there is no position to be had.
 */
export async function recordWalk(
  stop: () => unknown,
  show: () => Promise<void>,
): Promise<boolean | undefined> {
  watchTrack(stop)
  await OCollector.initCollect(walk)
  const going = searchPosition(() => OCollector.startCollect(walk))
  await show()
  return going
}

/** What was walked stays. */
export async function pauseWalk(): Promise<void> {
  giveUpSearches()
  watchTrack.end()
  await OCollector.pauseCollect()
}

export const isWalking = (): boolean => OCollector.getTrackTime() !== undefined
