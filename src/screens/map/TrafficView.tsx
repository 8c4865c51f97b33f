/*
 * Draws one card at the left edge of the map with a button that depends on where the user is: on a
 * floor it opens the dialog for adding ways, elsewhere it switches the traffic layer. Whether
 * traffic is on is read from the layers in the store and not kept here. So adding and removing
 * both end by loading the layers again, which is what changes the icon.
 */
import { type Ref, useImperativeHandle, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { OMap } from '@/bridge/EngineBridge'
import { MTBtn } from '@/components'
import { headerHeight } from '@/components/Container/headerHeight'
import { glide } from '@/components/glide'
import { useDevice } from '@/components/useDevice'
import { ConstOnline } from '@/constants/ConstOnline'
import { mapServers } from '@/constants/mapServers'
import { words } from '@/language'
import { LayerUtils } from '@/screens/layers/LayerUtils'
import { getLayers, store, useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { float } from './float'

export interface TrafficViewHandle {
  setVisible(visible: boolean, immediately?: boolean): void
}

/**
 * The button counts as on if a layer has exactly this name, and removal asks the engine for the
 * same one.
 */
const trafficLayer = 'tencent@TrafficMap'
/** This edition of the application has a service that knows the traffic. */
const hasTraffic = mapServers.online !== ''
/** Whether there is anything to press, on the floor that is shown or outdoors. */
export const hasSideButton = (currentFloorID: string): boolean => currentFloorID !== '' || hasTraffic

interface TrafficViewProps {
  ref?: Ref<TrafficViewHandle>
  /** The floor that is shown: ways can be added to it. */
  currentFloorID: string
}

/** Shows the traffic on the roads, and hides it again. Inside a building it leads to collecting its ways. */
export function TrafficView({ ref, currentFloorID }: TrafficViewProps) {
  const { orientation } = useDevice()
  const isOn = useStore(({ layers }) => layers.layers.some(({ name }) => name === trafficLayer))
  // Both values sit in one state, so the render that moves the card also knows whether to glide.
  const [{ visible, immediately }, setShown] = useState({ visible: true, immediately: false })
  useImperativeHandle(
    ref,
    () => ({ setVisible: (next, immediately = false) => setShown({ visible: next, immediately }) }),
    [],
  )
  if (!hasSideButton(currentFloorID)) return null
  const { icon_traffic_on, icon_traffic_off } = getPublicAssets().navigation
  // A hidden card stays mounted and only slides out: a button 48 wide at left 12 ends at 12 + 48 -
  // 200 = -140. `inert` keeps it from being pressed or focused meanwhile.
  return (
    <View
      inert={!visible}
      style={[
        float.card,
        styles.place,
        !immediately && glide('transform'),
        {
          top: headerHeight(orientation) + 16,
          transform: visible ? [] : [{ translateX: -200 }],
        },
      ]}
    >
      {currentFloorID ? (
        <MTBtn
          image={getThemeAssets().functionBar.icon_tool_collection}
          aria-label={words().Map_Main_Menu.INCREMENT_ROAD}
          onPress={() => GLOBAL.IncrementRoadDialog?.setVisible(true, true)}
          style={styles.button}
          imageStyle={styles.icon}
        />
      ) : (
        <MTBtn
          image={isOn ? icon_traffic_on : icon_traffic_off}
          selected={isOn}
          aria-label={words().Application.TRAFFIC}
          onPress={() => void (isOn ? removeTraffic() : addTraffic())}
          style={styles.button}
          imageStyle={styles.icon}
        />
      )}
    </View>
  )
}

async function addTraffic(): Promise<void> {
  const { PLEASE_SET_BASEMAP_VISIBLE, NETWORK_REQUEST_FAILED } = words().Prompt
  const ground = (await store.dispatch(getLayers())).find(LayerUtils.isBaseLayer)
  // Traffic needs a visible base layer to lie on. With none, a hidden one or one named 'baseMap',
  // the user is told so and the engine isn't asked.
  if (!ground?.isVisible || ground.name === 'baseMap') return Toast.show(PLEASE_SET_BASEMAP_VISIBLE)
  // The failure is dealt with here, so the layers are loaded again either way and the button shows
  // what is really there.
  await OMap.openTrafficMap(ConstOnline.TrafficMap.DSParams).catch((error: unknown) => {
    console.warn(`The traffic can't be shown: ${error}`)
    Toast.show(NETWORK_REQUEST_FAILED)
  })
  await store.dispatch(getLayers())
}

async function removeTraffic(): Promise<void> {
  await OMap.removeTrafficMap(trafficLayer)
  await store.dispatch(getLayers())
}

const styles = StyleSheet.create({
  place: { position: 'absolute', left: 12 },
  button: { width: 48, height: 48 },
  icon: { width: 30, height: 30 },
})
