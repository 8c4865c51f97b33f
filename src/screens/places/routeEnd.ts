import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { Place } from './PoiSearchUtils'
import '../navigation/plannedRoute'

/**
 * Makes a place that was found an end of the planned route, and goes on planning. `title` is what the planner's button
 * says: "Set As Start" or "Set As Destination".
 */
export async function takeAsRouteEnd({ x, y, pointName, ...place }: Place, title: string): Promise<void> {
  const floor = place.floor ?? ((await OMap.getCurrentFloorID().catch(() => '')) || undefined)
  if (title === words().Map_Main_Menu.SET_AS_START_POINT)
    Object.assign(GLOBAL, { STARTX: x, STARTY: y, STARTNAME: pointName, STARTPOINTFLOOR: floor })
  else Object.assign(GLOBAL, { ENDX: x, ENDY: y, ENDNAME: pointName, ENDPOINTFLOOR: floor })
  GLOBAL.MAPSELECTPOINT?.setVisible(false)
  GLOBAL.MAPSELECTPOINTBUTTON?.setVisible(false)
  await markRouteEnds()
  NavigationService.navigate('NavigationView')
}

/** Shows both ends on the map, as far as they are chosen. */
export async function markRouteEnds(): Promise<void> {
  const { STARTX, STARTY, ENDX, ENDY } = GLOBAL
  if (STARTX !== undefined && STARTY !== undefined) await OMap.getStartPoint(STARTX, STARTY, false)
  if (ENDX !== undefined && ENDY !== undefined) await OMap.getEndPoint(ENDX, ENDY, false)
}
