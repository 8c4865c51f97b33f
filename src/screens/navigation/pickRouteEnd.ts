import { OMap } from '@/bridge/EngineBridge'
import { TouchType } from '@/constants/TouchType'
import { words } from '@/language'
import { setMapNavigation, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { markRouteEnds } from './markRouteEnds'
import './plannedRoute'

/** The ends as they were before taps began to choose one of them. */
let before: Partial<typeof GLOBAL> = {}

/**
 * The next taps on the map choose an end of the route. `isPlanning`: the planner comes back with it; otherwise the route
 * on the map is looked for anew.
 */
export function pickRouteEnd(isStart: boolean, isPlanning: boolean): void {
  const { SET_AS_START_POINT, SET_AS_DESTINATION } = words().Map_Main_Menu
  const { STARTX, STARTY, ENDX, ENDY } = GLOBAL
  before = { STARTX, STARTY, ENDX, ENDY }
  GLOBAL.TouchType = isStart ? TouchType.NAVIGATION_TOUCH_BEGIN : TouchType.NAVIGATION_TOUCH_END
  GLOBAL.MAPSELECTPOINT?.setVisible(true)
  const button = isStart ? SET_AS_START_POINT : SET_AS_DESTINATION
  GLOBAL.MAPSELECTPOINTBUTTON?.setVisible(true, { button }, isPlanning)
  GLOBAL.toolBox?.showFullMap?.()
  GLOBAL.mapController?.setVisible(true)
  void store.dispatch(setMapNavigation({ isShow: true, name: '' }))
}

/** What was tapped and not taken is no end of the route. */
export async function giveUpPicking(): Promise<void> {
  Object.assign(GLOBAL, before)
  await OMap.clearPoint()
  await markRouteEnds()
}
