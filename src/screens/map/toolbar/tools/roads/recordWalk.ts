import { OCollector, OVCollectorType } from '@/bridge/EngineBridge'
import { giveUpSearches, searchPosition } from '../collection/searchPosition'
import { watchTrack } from '../collection/watchTrack'

const walk = OVCollectorType.LINE_GPS_PATH

/** Takes the device's position now and every two seconds, also in the background. False: there is none to be had. */
export async function recordWalk(stop: () => unknown): Promise<boolean | undefined> {
  watchTrack(stop)
  await OCollector.initCollect(walk)
  return searchPosition(() => OCollector.startCollect(walk))
}

/** What was walked stays. */
export async function pauseWalk(): Promise<void> {
  giveUpSearches()
  watchTrack.end()
  await OCollector.pauseCollect()
}

export const isWalking = (): boolean => OCollector.getTrackTime() !== undefined
