/*
 * Shows the roads of the current route as sentences in a panel at the bottom of the screen. The
 * panel is drawn while the navigationPoiView setting is on, takes its title from the store and its
 * route from useNavPathInfo, and begins with the list folded. Closing works through the store as
 * well: the settings behind the panel are reset first, and the map is cleared after that.
 */
import { useState } from 'react'
import { ScrollView, StyleSheet, Text, View } from 'react-native'
import { OMap } from '@/bridge/EngineBridge'
import { TextBtn } from '@/components'
import { look } from '@/components/look'
import { filled, words } from '@/language'
import { letters } from '@/platform/letters'
import { setMapNavigation, setNavigationChangeAR, setNavigationPoiView, store, useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { isolated } from '@/utils/isolated'
import type { PathSegment } from './roadRows'
import { useNavPathInfo } from './routeOnMap'

/** The roads of a route in whole sentences, while the setting of this name asks for them. */
export function NavigationPoiView() {
  const { navigationPoiView, mapNavigation } = useStore(({ setting }) => setting)
  const { path, pathLength } = useNavPathInfo()
  const [isFolded, setFolded] = useState(true)
  // Stands below the hooks, because React needs them called in the same order on every render,
  // whether the panel is drawn or not.
  if (!navigationPoiView) return null
  const { DISTANCE, METERS, ROAD_DETAILS, DISPLAY_MAP } = words().Map_Main_Menu
  return (
    <View style={styles.panel}>
      <View style={styles.row}>
        <Text role="heading" style={styles.title}>
          {mapNavigation.name}
        </Text>
        <TextBtn btnText={words().Application.CLOSE} btnClick={() => void close()} />
      </View>
      {pathLength.length > 0 && <Text style={styles.text}>{DISTANCE + pathLength.length + METERS}</Text>}
      {!isFolded && (
        <ScrollView role="list" style={styles.roads}>
          {path.map((segment, n) => (
            <Text key={n} role="listitem" style={styles.text}>
              {sentence(segment)}
            </Text>
          ))}
        </ScrollView>
      )}
      <TextBtn btnText={isFolded ? ROAD_DETAILS : DISPLAY_MAP} btnClick={() => setFolded(!isFolded)} />
    </View>
  )
}

/**
 * A road without a name, or with an empty one, gets the words of NAMELESS_ROAD. The length is
 * roadLength wherever that is given, even as 0, then length, then 0: a segment with only length 12
 * yields 12.
 */
function sentence({ routeName, roadLength, length = 0 }: PathSegment): string {
  const { STRAIGHT_ALONG, NAMELESS_ROAD } = words().Directions
  return filled(STRAIGHT_ALONG, {
    routeName: routeName ? isolated(routeName) : NAMELESS_ROAD,
    roadLength: roadLength ?? length,
  })
}

/**
 * The steps wait for each other, so a rejected one keeps those after it from running. A missing
 * PoiInfoContainer is simply skipped.
 */
async function close(): Promise<void> {
  await GLOBAL.PoiInfoContainer?.close()
  await store.dispatch(setMapNavigation({ isShow: false, name: '' }))
  await store.dispatch(setNavigationPoiView(false))
  await store.dispatch(setNavigationChangeAR(false))
  await OMap.clearTrackingLayer()
  await OMap.removePOICallout()
}

const styles = StyleSheet.create({
  panel: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    maxHeight: '60%',
    padding: 16,
    gap: 8,
    backgroundColor: look.surface,
    boxShadow: '0 0 12px rgba(0, 0, 0, 0.35)',
  },
  row: { flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1, fontSize: letters(18), fontWeight: '600', color: look.ink },
  roads: { flexGrow: 0, flexShrink: 1 },
  text: { paddingVertical: 4, fontSize: letters(15), color: look.ink },
})
