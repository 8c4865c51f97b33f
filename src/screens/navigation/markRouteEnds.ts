import { OMap } from '@/bridge/EngineBridge'
import { GLOBAL } from '@/utils/GLOBAL'
import './plannedRoute'

/** Shows both ends on the map, as far as they are chosen. */
export async function markRouteEnds(): Promise<void> {
  const { STARTX, STARTY, ENDX, ENDY } = GLOBAL
  if (STARTX !== undefined && STARTY !== undefined) await OMap.getStartPoint(STARTX, STARTY, false)
  if (ENDX !== undefined && ENDY !== undefined) await OMap.getEndPoint(ENDX, ENDY, false)
}
