import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/components/words'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import type { Place } from './PoiSearchUtils'
import '../navigation/plannedRoute'

/** Somebody plans a route and looks for one of its ends. */
export interface RouteEndSearch {
  /** What the button says that takes a point: "Set As Start" or "Set As Destination". */
  title: string
  /** Handed on to the planner. */
  changeNavPathInfo?: unknown
}

/** Makes a place that was found the start or the destination, and goes on planning. */
export async function takeAsRouteEnd(
  { x, y, pointName }: Place,
  { title, changeNavPathInfo }: RouteEndSearch,
): Promise<void> {
  const floor = (await OMap.getCurrentFloorID<string | undefined>().catch(() => undefined)) || undefined
  if (title === words().Map_Main_Menu.SET_AS_START_POINT)
    Object.assign(GLOBAL, { STARTX: x, STARTY: y, STARTNAME: pointName, STARTPOINTFLOOR: floor })
  else Object.assign(GLOBAL, { ENDX: x, ENDY: y, ENDNAME: pointName, ENDPOINTFLOOR: floor })
  await markRouteEnds()
  NavigationService.navigate('NavigationView', { changeNavPathInfo })
}

/** Shows both ends on the map, as far as they are chosen. */
export async function markRouteEnds(): Promise<void> {
  const { STARTX, STARTY, ENDX, ENDY } = GLOBAL
  if (STARTX !== undefined && STARTY !== undefined) await OMap.getStartPoint(STARTX, STARTY, false)
  if (ENDX !== undefined && ENDY !== undefined) await OMap.getEndPoint(ENDX, ENDY, false)
}
