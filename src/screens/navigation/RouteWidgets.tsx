/*
 * Draws the controls of a route on the map and ties them to the engine's guidance. The hook keeps
 * the latest report in state; that state decides whether the guidance bar is drawn and, together
 * with a setting, whether the map gets the full screen. The end of a leg goes to legEnded, and the
 * answer in the dialog either goes on with the next leg or gives the route up. Unmounting detaches
 * the listeners and stops guidance and speech.
 */
import { useEffect, useRef, useState } from 'react'
import { type GuidanceReport, OMap } from '@/bridge/EngineBridge'
import { Dialog, type DialogHandle } from '@/components'
import { Message } from '@/components/Dialog/Message'
import { useBackKey } from '@/components/useBackKey'
import { words } from '@/language'
import { useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import type { MapScreen } from '../map/MapScreen'
import { slot } from '../map/slot'
import { distanceText } from './distanceText'
import { GuidanceBar } from './GuidanceBar'
import { giveUpRoute, goOnWithNextLeg, legEnded } from './guidance'
import { NavigationPoiView } from './NavigationPoiView'
import { NavigationStartButton } from './NavigationStartButton'
import { NavigationStartHead } from './NavigationStartHead'
import { forgetRoute } from './plannedRoute'
import { routeOnMap } from './routeOnMap'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** Asks at the end of a leg whether the next one is to follow. */
    changeRouteDialog?: DialogHandle | null
  }
}

/** The route on the map of those who navigate: its ends, its roads, and the guidance along it. */
export function RouteWidgets({ mapScreen }: { mapScreen: MapScreen }) {
  const report = useGuidance()
  const isFull = useStore(({ setting }) => setting.mapNavigation.isShow)
  const needsRoom = isFull || report !== null
  // The ref gives the effect the latest screen without making it a dependency, so a new mapScreen
  // alone does not switch the map.
  const screen = useRef(mapScreen)
  screen.current = mapScreen
  // Starts with the present value, so the run after mounting finds no difference and leaves the
  // map as it is.
  const hadRoom = useRef(needsRoom)
  useEffect(() => {
    if (hadRoom.current !== needsRoom) screen.current.showFullMap(needsRoom)
    hadRoom.current = needsRoom
  }, [needsRoom])
  const { YES, NO } = words().Prompt
  return (
    <>
      <NavigationStartButton ref={slot('NAVIGATIONSTARTBUTTON')} />
      <NavigationStartHead ref={slot('NAVIGATIONSTARTHEAD')} />
      <NavigationPoiView />
      {report && <GuidanceBar report={report} />}
      <Dialog
        ref={slot('changeRouteDialog')}
        confirmBtnTitle={YES}
        cancelBtnTitle={NO}
        confirmAction={goOnWithNextLeg}
        cancelAction={giveUpRoute}
      >
        <LegQuestion />
      </Dialog>
    </>
  )
}

function LegQuestion() {
  // Going back means the same as the dialog's cancel button.
  useBackKey(true, () => void giveUpRoute())
  const { CHANGE_TO_OUTDOOR, CHANGE_TO_INDOOR } = words().Prompt
  // The question names the kind of leg to come, so it is the opposite of the present mode; a mode
  // not set yet asks about going indoors.
  return <Message text={GLOBAL.CURRENT_NAV_MODE === 'INDOOR' ? CHANGE_TO_OUTDOOR : CHANGE_TO_INDOOR} />
}

/** What the engine tells whom it leads; null while it leads nobody. */
function useGuidance(): GuidanceReport | null {
  const [report, setReport] = useState<GuidanceReport | null>(null)
  useEffect(() => {
    forgetRoute()
    routeOnMap.changeNavPathInfo()
    routeOnMap.setNavigationDatas()
    // It comes many times a second, and seldom says something else.
    const hear = (next: GuidanceReport | null) =>
      setReport((last) => (last && next && looks(last) === looks(next) ? last : next))
    void OMap.setGuideListener({ callback: hear })
    void OMap.setIndustryNavigationListener({ callback: legEnded })
    void OMap.setStopNavigationListener({ callback: () => void giveUpRoute() })
    void OMap.initSpeakPlugin()
    // The listeners are taken off before the stop is requested, so that this component no longer
    // answers to it.
    return () => {
      void OMap.setGuideListener({})
      void OMap.setIndustryNavigationListener({})
      void OMap.setStopNavigationListener({})
      void OMap.stopGuide()
      void OMap.destroySpeakPlugin()
    }
  }, [])
  return report
}

/**
 * Distances count as they are shown: 312 and 308 metres both read 310, so the last report object
 * is kept and React has nothing to draw anew.
 */
const looks = ({ toTurn, rest, ...more }: GuidanceReport) =>
  JSON.stringify([distanceText(toTurn), distanceText(rest), more])
