import { OCollector, OMap } from '@/bridge/EngineBridge'

/** Whoever was cut off in the middle of an object wants to go on with it. */
export async function isCutOff(): Promise<boolean> {
  const left = await Promise.all([OCollector.getUnfinishedTracks(), OMap.getUnfinishedEdits()])
  return left.flat().length > 0
}
