import { OMap } from '@/bridge/EngineBridge'
import type { NavigationLeg } from './plannedRoute'

/** Whether the engine has found the way of a leg; it is drawn then. */
export async function findLeg(leg: NavigationLeg): Promise<boolean> {
  const { startX, startY, endX, endY } = leg
  if (!leg.isIndoor) {
    await OMap.startNavigation(leg)
    return OMap.beginNavigation(startX, startY, endX, endY)
  }
  await OMap.getStartPoint(startX, startY, true, leg.startFloor)
  await OMap.getEndPoint(endX, endY, true, leg.endFloor)
  await OMap.startIndoorNavigation(leg.datasourceName)
  return OMap.beginIndoorNavigation()
}
