import { OMap } from '@/bridge/EngineBridge'
import { setNavigationHistory, store } from '@/store'
import { FetchUtils } from '@/utils/FetchUtils'
import { GLOBAL } from '@/utils/GLOBAL'
import { screen } from '@/utils/screen'
import './NavigationStartButton'
import './NavigationStartHead'
import { type NavPathInfo, routeOnMap } from './routeOnMap'

/** The route is on the map, with its head and its panel. A route out of the history isn't added to it again. */
export async function presentRoute(
  route: NavPathInfo,
  isOnline: boolean,
  isFromHistory = false,
): Promise<void> {
  routeOnMap.changeNavPathInfo(route)
  GLOBAL.MAPSELECTPOINT?.setVisible(false)
  GLOBAL.MAPSELECTPOINTBUTTON?.setVisible(false, { button: '' })
  GLOBAL.NAVIGATIONSTARTBUTTON?.setVisible(true, isOnline)
  GLOBAL.NAVIGATIONSTARTHEAD?.setVisible(true)
  await OMap.showWay(coveredByRoute())
  if (!isFromHistory) await store.dispatch(setNavigationHistory(withPresentRoute()))
}

/** How high a pin stands above its place, and how far the zoom buttons reach into the map, in layout units. */
const [pin, zoomButtons] = [36, 72]

/** What the route's head and panel take of the map. */
function coveredByRoute() {
  const isAcross = screen.getOrientation().startsWith('LANDSCAPE')
  return isAcross
    ? { top: pin, right: 0, bottom: 0, left: screen.getScreenWidth() / 2 + zoomButtons }
    : { top: 110 + pin, right: 0, bottom: 170, left: zoomButtons }
}

function withPresentRoute() {
  const { STARTX = 0, STARTY = 0, STARTNAME = '', ENDX = 0, ENDY = 0, ENDNAME = '' } = GLOBAL
  const item = {
    ...{ sx: STARTX, sy: STARTY, ex: ENDX, ey: ENDY },
    ...{ sFloor: GLOBAL.STARTPOINTFLOOR, eFloor: GLOBAL.ENDPOINTFLOOR },
    ...{ address: `${STARTNAME}---${ENDNAME}`, start: STARTNAME, end: ENDNAME },
  }
  return [...store.getState().setting.navigationhistory, item]
}

/** The way that the online service knows, drawn on the map. Nothing without one. */
export async function findOnlineRoute(): Promise<NavPathInfo | undefined> {
  const { STARTX = 0, STARTY = 0, ENDX = 0, ENDY = 0 } = GLOBAL
  const [route] = (await FetchUtils.routeAnalyst(STARTX, STARTY, ENDX, ENDY)) ?? []
  if (!route?.pathInfos) return undefined
  await OMap.drawOnlinePath(route.pathPoints)
  return { path: route.pathInfos, pathLength: { length: route.pathLength } }
}
