/*
 * A floating button that makes the device's position one end of the planned route. A parent shows
 * or hides it through the ref handle and says which end it stands for. A press reads the position,
 * finds a name for it, stores it as that end, marks the ends and moves the map there. An error in
 * one of these steps is caught and goes to tellNoPosition.
 */
import { type Ref, useImperativeHandle, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { MTBtn } from '@/components'
import { words } from '@/language'
import { float } from '@/screens/map/float'
import { tellNoPosition } from '@/screens/map/locate'
import { button } from '@/screens/map/MapController'
import { markRouteEnds } from '@/screens/navigation/markRouteEnds'
import { setRouteEnd } from '@/screens/navigation/plannedRoute'
import { nameOfEnd } from '@/screens/navigation/takeTappedEnd'
import { scaleSize } from '@/utils/screen'

export interface LocationViewHandle {
  /** Without `isStart` it stays with the end that it was for. */
  setVisible(visible: boolean, isStart?: boolean): void
}

/** Takes where the device is as the start of the route, or as its end. */
export function LocationView({ ref }: { ref?: Ref<LocationViewHandle> }) {
  const [isShown, setShown] = useState(false)
  const [isStart, setStart] = useState(true)
  useImperativeHandle(
    ref,
    () => ({
      setVisible(visible, forStart) {
        setShown(visible)
        // An omitted argument keeps the end set before, so setVisible(false) and then
        // setVisible(true) still fill the same one. Before a first call that is the start.
        if (forStart !== undefined) setStart(forStart)
      },
    }),
    [],
  )
  async function take() {
    try {
      const { longitude: x, latitude: y } = await OMap.getCurrentLocation()
      // The arguments are worked out first, so if nameOfEnd fails, setRouteEnd isn't called and
      // the planned route keeps its old end.
      setRouteEnd(isStart, { x, y, name: await nameOfEnd(isStart, x, y) })
      await markRouteEnds()
      await OMap.moveToPoint({ x, y })
    } catch (error) {
      tellNoPosition(error)
    }
  }
  if (!isShown) return null
  return (
    <View style={[float.card, styles.place, { left: scaleSize(35), bottom: scaleSize(215) }]}>
      <MTBtn
        image={getPublicAssets().common.icon_location}
        aria-label={words().Application.LOCATE}
        onPress={() => void take()}
        {...button}
      />
    </View>
  )
}

const styles = StyleSheet.create({ place: { position: 'absolute' } })
