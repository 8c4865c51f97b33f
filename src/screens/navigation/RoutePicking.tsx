import { useEffect, useRef } from 'react'
import { getPublicAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { Dialog, type DialogHandle, HeaderButton } from '@/components'
import { Message } from '@/components/Dialog/Message'
import { useBackKey } from '@/components/useBackKey'
import { TouchType } from '@/constants/TouchType'
import { words } from '@/language'
import { useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import type { MapScreen } from '../map/MapScreen'
import { slot } from '../map/slot'
import { MapSelectPoint } from './MapSelectPoint'
import { MapSelectPointButton } from './MapSelectPointButton'
import { giveUpPicking } from './pickRouteEnd'
import { findOnlineRoute, presentRoute } from './presentRoute'
import { RNFloorListView } from './RNFloorListView'
import { routeOnMap } from './routeOnMap'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** Offers the way of the online service where this device knows none. */
    NavDialog?: DialogHandle | null
  }
}

interface RoutePickingProps {
  setLoading: MapScreen['setContainerLoading']
  /** The floor of the building in view; empty without one. */
  currentFloorID: string
  changeFloorID(floor: string): void
  /** Another page is in front of the map. */
  isCovered: boolean
}

/** How the ends of a route are chosen on the map, and the floors on which they lie. */
export function RoutePicking({ setLoading, currentFloorID, changeFloorID, isCovered }: RoutePickingProps) {
  const findsPlaces = useStore(({ setting }) => setting.mapNavigation.name !== '')
  // On a device that lies across, places are looked for beside the map.
  const waits = { isCovered: isCovered || findsPlaces }
  const change = useRef(changeFloorID)
  change.current = changeFloorID
  useEffect(() => {
    const listener = OMap.addFloorHiddenListener(async ({ currentFloorID }) => {
      // Outdoors, a building that one passes is none that one is in.
      const { isOutdoorGuiding } = await OMap.isGuiding()
      if (!isOutdoorGuiding) change.current(currentFloorID)
    })
    void OMap.getCurrentFloorID().then((floor) => change.current(floor))
    return () => void OMap.removeFloorHiddenListener(listener ? [listener] : [])
  }, [])

  const { Prompt, Map_Main_Menu, Profile } = words()
  async function searchOnline() {
    GLOBAL.NavDialog?.setDialogVisible(false)
    setLoading(true, Prompt.ROUTE_ANALYSING)
    const route = await findOnlineRoute().finally(() => setLoading(false))
    if (!route) return Toast.show(Prompt.PATH_ANALYSIS_FAILED)
    GLOBAL.TouchType = TouchType.NULL
    await presentRoute(route, true)
  }
  function leave() {
    GLOBAL.MAPSELECTPOINT?.setVisible(false)
    GLOBAL.MAPSELECTPOINTBUTTON?.setVisible(false)
    void giveUpPicking()
    NavigationService.navigate('NavigationView', { changeNavPathInfo: routeOnMap.changeNavPathInfo })
  }
  return (
    <>
      <RNFloorListView
        ref={slot('FloorListView')}
        currentFloorID={currentFloorID}
        changeFloorID={changeFloorID}
      />
      <MapSelectPoint
        ref={slot('MAPSELECTPOINT')}
        {...waits}
        headerProps={{
          title: Map_Main_Menu.SELECT_POINTS,
          backAction: leave,
          headerRight: !currentFloorID && (
            <HeaderButton
              icon={getPublicAssets().common.icon_search}
              aria-label={Profile.SEARCH}
              onPress={searchPlace}
            />
          ),
        }}
      />
      <MapSelectPointButton ref={slot('MAPSELECTPOINTBUTTON')} {...waits} setLoading={setLoading} />
      <Dialog
        ref={slot('NavDialog')}
        confirmBtnTitle={Prompt.YES}
        cancelBtnTitle={Prompt.NO}
        confirmAction={searchOnline}
      >
        <OnlineQuestion />
      </Dialog>
    </>
  )
}

function OnlineQuestion() {
  useBackKey(true, () => GLOBAL.NavDialog?.setDialogVisible(false))
  return <Message text={words().Prompt.USE_ONLINE_ROUTE_ANALYST} />
}

/** The place that is found there becomes the end that is being chosen. */
function searchPlace(): void {
  const { SET_AS_START_POINT, SET_AS_DESTINATION } = words().Map_Main_Menu
  const isStart = GLOBAL.TouchType === TouchType.NAVIGATION_TOUCH_BEGIN
  NavigationService.navigate('PointAnalyst', {
    type: 'pointSearch',
    searchClickedInfo: { isClicked: true, title: isStart ? SET_AS_START_POINT : SET_AS_DESTINATION },
    changeNavPathInfo: routeOnMap.changeNavPathInfo,
  })
}
