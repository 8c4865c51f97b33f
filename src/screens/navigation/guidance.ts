import { OMap } from '@/bridge/EngineBridge'
import { TouchType } from '@/constants/TouchType'
import { words } from '@/language'
import { speech } from '@/platform/speech'
import { setMapNavigation, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { arHere } from '../ar/arHere'
import { tellNoPosition } from '../map/locate'

import { findLeg } from './findLeg'

import { forgetRoute } from './plannedRoute'
import { routeOnMap } from './routeOnMap'

function begin(isIndoor: boolean, isSimulated: boolean): Promise<boolean> {
  return (isIndoor ? OMap.indoorNavigation : OMap.outdoorNavigation)(isSimulated ? 1 : 0)
}

/** Leads along the route that was found. */
async function guide(isSimulated: boolean): Promise<void> {
  const isIndoor = GLOBAL.CURRENT_NAV_MODE === 'INDOOR'
  try {
    await begin(isIndoor, isSimulated)
    // The bar of the guidance has a button of its own that brings the map back to the place.
    GLOBAL.mapController?.setGuiding(true)
    if (isSimulated && isIndoor) GLOBAL.FloorListView?.setGuiding(true)
    showRoute(false)
  } catch (error) {
    showRoute(true)
    tellFailure(words().Prompt.PATH_ANALYSIS_FAILED, error)
  }
}

/** Shows where the route goes and what it is made of, or hides that. */
export function showRoute(shown: boolean): void {
  GLOBAL.NAVIGATIONSTARTBUTTON?.setVisible(shown)
  GLOBAL.NAVIGATIONSTARTHEAD?.setVisible(shown)
}

/** From where the device is, if the data that the route was found in reach there. */
export async function guideForReal(): Promise<void> {
  speech.unlock()
  const mode = GLOBAL.CURRENT_NAV_MODE
  if (!mode) return
  let place: { x: number; y: number }
  try {
    const { longitude, latitude } = await OMap.getCurrentLocation()
    place = { x: longitude, y: latitude }
  } catch (error) {
    return tellNoPosition(error)
  }
  const { modelFileName = '' } = routeOnMap.getNavigationDatas().currentDataset
  const isThere =
    mode === 'INDOOR'
      ? await OMap.isIndoorPoint(place.x, place.y)
      : await OMap.isInBounds(place, { modelFileName })
  if (!isThere) return Toast.show(words().Prompt.POSITION_OUT_OF_MAP)
  await guide(false)
}

export async function guideSimulated(): Promise<void> {
  speech.unlock()
  if (GLOBAL.CURRENT_NAV_MODE) await guide(true)
}

/** Along the route in the camera's picture. Inside a building the user first says where they stand. */
export async function guideInCamera(): Promise<void> {
  const mode = GLOBAL.CURRENT_NAV_MODE
  if (!mode || !(await arHere())) return
  if (mode === 'OUTDOOR') return NavigationService.navigate('ARNavigationView')
  GLOBAL.EnterDatumPointType = 'arNavigation'
  showRoute(false)
  NavigationService.navigate('EnterDatumPoint', { type: 'ARNAVIGATION_INDOOR' })
}

/** The end of a leg: the next one is offered, or the route is done. */
export function legEnded(): void {
  if (GLOBAL.NAV_PARAMS?.some(({ hasNaved }) => !hasNaved)) {
    GLOBAL.changeRouteDialog?.setDialogVisible(true)
    return
  }
  Toast.show(words().Map_Main_Menu.ARRIVE_AT_THE_DESTINATION)
  void giveUpRoute()
}

/** Finds the way of the next leg and leads along it. The legs before it stay on the map as straight lines. */
export async function goOnWithNextLeg(): Promise<void> {
  const { ROUTE_ANALYSING, PATH_ANALYSIS_FAILED } = words().Prompt
  const legs = GLOBAL.NAV_PARAMS ?? []
  const done = legs.filter(({ hasNaved }) => hasNaved)
  const [next, ...later] = legs.filter(({ hasNaved }) => !hasNaved)
  GLOBAL.changeRouteDialog?.setDialogVisible(false)
  if (!next) return
  GLOBAL.Loading?.setLoading(true, ROUTE_ANALYSING)
  try {
    await OMap.clearPath()
    if (!(await findLeg(next))) throw new Error('There is no way')
    for (const { startX, startY, endX, endY } of done)
      await OMap.addLineOnTrackingLayer({ x: startX, y: startY }, { x: endX, y: endY })
    // Whoever walked the first leg walks this one, too.
    await begin(next.isIndoor, (await OMap.isGuiding()).isSimulated)
    GLOBAL.FloorListView?.setVisible(next.isIndoor)
    GLOBAL.CURRENT_NAV_MODE = next.isIndoor ? 'INDOOR' : 'OUTDOOR'
    GLOBAL.NAV_PARAMS = [...done, { ...next, hasNaved: true }, ...later]
  } catch (error) {
    tellFailure(PATH_ANALYSIS_FAILED, error)
    await giveUpRoute()
  } finally {
    routeOnMap.changeNavPathInfo()
    GLOBAL.Loading?.setLoading(false)
  }
}

/** Nobody follows the route any more: all that it had hidden comes back. */
export async function giveUpRoute(): Promise<void> {
  showRoute(false)
  GLOBAL.changeRouteDialog?.setDialogVisible(false)
  GLOBAL.toolBox?.existFullMap()
  forgetRoute()
  GLOBAL.TouchType = TouchType.NORMAL
  GLOBAL.mapController?.reset()
  GLOBAL.mapController?.setGuiding(false)
  GLOBAL.FloorListView?.floatToRight(false)
  GLOBAL.FloorListView?.changeBottom(false)
  GLOBAL.FloorListView?.setGuiding(false)
  await store.dispatch(setMapNavigation({ isShow: false, name: '' }))
  await OMap.clearPoint().catch((error: unknown) => console.warn(`The route stays on the map: ${error}`))
}
