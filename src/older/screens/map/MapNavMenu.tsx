/*
 * Places the tab bar of an open map in the lower right corner and slides it over the right edge
 * while `navBarDisplay` is off. It stays mounted and is merely made `inert`, so the glide can run
 * both ways.
 */
import { StyleSheet, View } from 'react-native'
import { glide } from '@/components/glide'
import { TabBar } from '@/components/MainTabBar/TabBar'
import { float } from '@/screens/map/float'
import { barWidth, type MapToolbarProps, useMapTabs } from '@/screens/map/MapToolbar'
import { useStore } from '@/store'
import { scaleSize } from '@/utils/screen'

/** The pages of an open map, over the map itself: a row or a column, as the settings say. `MapNavIcon` slides it in. */
export function MapNavMenu(props: MapToolbarProps) {
  const { navBarDisplay, mapColumnNavBar } = useStore(({ setting }) => setting)
  const tabs = useMapTabs(props)
  // A column grows by 72 for each tab: five need 360. The width must be known as a number for the
  // slide: a row of 340 moves by 352, margin included.
  const size = mapColumnNavBar
    ? { width: barWidth(), height: tabs.length * tabHeight }
    : { width: Math.max(340, scaleSize(600)), height: tabHeight }
  return (
    <View
      inert={!navBarDisplay}
      style={[
        styles.place,
        size,
        glide('transform'),
        { transform: navBarDisplay ? [] : [{ translateX: size.width + margin }] },
      ]}
    >
      <TabBar tabs={tabs} isColumn={mapColumnNavBar} style={[float.card, styles.bar, props.style]} />
    </View>
  )
}

const tabHeight = 72
const margin = 12

const styles = StyleSheet.create({
  place: { position: 'absolute', right: margin, bottom: margin, maxWidth: '94%', maxHeight: '80%' },
  bar: { height: '100%', borderTopWidth: 0, borderLeftWidth: 0 },
})
