/*
 * Shows the button that turns the tapped point into one end of a route. The caller shows it
 * through the ref and supplies its text, which also tells which end is meant. While a route is
 * being planned, a press takes the point and goes on to NavigationView; otherwise it hands the
 * other end, if there is one, to the engine and looks for the route right away.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { OMap } from '@/bridge/EngineBridge'
import { Button } from '@/components'
import { isAcross, useDevice } from '@/components/useDevice'
import { TouchType } from '@/constants/TouchType'
import { words } from '@/language'
import { hasOnlineService } from '@/utils/askOnlineService'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import type { MapScreen } from '../map/MapScreen'
import { findRoute } from './findRoute'
import type { PointButton } from './plannedRoute'
import { presentRoute } from './presentRoute'
import { routeOnMap } from './routeOnMap'
import { takeTappedEnd } from './takeTappedEnd'
import { tellUncovered } from './tellUncovered'

interface MapSelectPointButtonProps {
  ref?: Ref<PointButton>
  /** Something else has the screen for now. */
  isCovered?: boolean
  setLoading: MapScreen['setContainerLoading']
}

/** Takes the point that was tapped as the start or the destination, as its text says. */
export function MapSelectPointButton({ ref, isCovered, setLoading }: MapSelectPointButtonProps) {
  const [{ isShown, button, isPlanning }, setState] = useState({
    isShown: false,
    button: '',
    isPlanning: true,
  })
  // A ref, because a second tap can come before the next rendering and has to see the change at
  // once.
  const isBusy = useRef(false)
  const across = isAcross(useDevice())
  useImperativeHandle(
    ref,
    () => ({
      // What the caller leaves out falls back to an empty text and to planning, the same values
      // that hide sets.
      setVisible: (visible, options = {}, firstpage = true) =>
        setState({ isShown: visible, button: options.button ?? '', isPlanning: firstpage }),
    }),
    [],
  )
  if (!isShown || isCovered) return null

  const hide = () => {
    GLOBAL.MAPSELECTPOINT?.setVisible(false)
    setState({ isShown: false, button: '', isPlanning: true })
  }
  async function routeAnalyst() {
    setLoading(true, words().Prompt.ROUTE_ANALYSING)
    // The loading sign goes before the result is looked at, and also when findRoute rejects, so it
    // never lies over a message or a dialog.
    const result = await findRoute(true).finally(() => setLoading(false))
    if (result.kind === 'failed') return Toast.show(result.reason)
    if (result.kind === 'uncovered') {
      if (hasOnlineService()) GLOBAL.NavDialog?.setDialogVisible(true)
      else await tellUncovered()
      return
    }
    // Reached only with a route; the returns above leave TouchType as it was.
    GLOBAL.TouchType = TouchType.NULL
    await presentRoute(result.route, false)
  }
  async function setButton() {
    // The text is compared in the current language, so a start is recognised only by exactly this
    // wording. Any other text means the destination.
    const isStart = button === words().Map_Main_Menu.SET_AS_START_POINT
    if (!(await takeTappedEnd(isStart))) {
      const { Map_Main_Menu, Prompt } = words()
      return Toast.show(isStart ? Map_Main_Menu.SELECT_START_POINT : Prompt.LONG_PRESS_ADD_END)
    }
    if (isPlanning) {
      NavigationService.navigate('NavigationView', { changeNavPathInfo: routeOnMap.changeNavPathInfo })
      return hide()
    }
    // Read only after takeTappedEnd has finished. The checks below compare with undefined because
    // 0 is a valid coordinate, on the equator or the prime meridian, and a test for truth would
    // drop it.
    const { STARTX, STARTY, STARTPOINTFLOOR, ENDX, ENDY, ENDPOINTFLOOR } = GLOBAL
    if (isStart && ENDX !== undefined && ENDY !== undefined)
      await OMap.getEndPoint(ENDX, ENDY, false, ENDPOINTFLOOR)
    if (!isStart && STARTX !== undefined && STARTY !== undefined)
      await OMap.getStartPoint(STARTX, STARTY, false, STARTPOINTFLOOR)
    await routeAnalyst()
  }
  async function press() {
    if (isBusy.current) return
    isBusy.current = true
    // Lowering the flag in finally keeps the button usable after an attempt that failed or
    // returned early.
    await setButton().finally(() => {
      isBusy.current = false
    })
  }
  return (
    <View style={styles.place}>
      <Button title={button} style={{ width: across ? '50%' : '80%' }} onPress={() => void press()} />
    </View>
  )
}

const styles = StyleSheet.create({
  place: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 24,
    alignItems: 'center',
    pointerEvents: 'box-none',
  },
})
