import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { markRouteEnds } from '../navigation/markRouteEnds'
import { setRouteEnd } from '../navigation/plannedRoute'
import type { Place } from './PoiSearchUtils'

/**
 * Makes a place that was found an end of the planned route, and goes on planning. `title` is what the planner's button
 * says: "Set As Start" or "Set As Destination".
 */
export async function takeAsRouteEnd({ x, y, pointName, ...place }: Place, title: string): Promise<void> {
  const floor = place.floor ?? ((await OMap.getCurrentFloorID().catch(() => '')) || undefined)
  const isStart = title === words().Map_Main_Menu.SET_AS_START_POINT
  setRouteEnd(isStart, { x, y, name: pointName, floor })
  GLOBAL.MAPSELECTPOINT?.setVisible(false)
  GLOBAL.MAPSELECTPOINTBUTTON?.setVisible(false)
  await markRouteEnds()
  NavigationService.navigate('NavigationView')
}
