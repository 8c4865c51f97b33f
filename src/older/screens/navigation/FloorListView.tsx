import { StyleSheet, View } from 'react-native'
import { OVFloorListView } from '@/bridge/EngineBridge'
import { scaleSize } from '@/utils/screen'

/** The engine's own list of floors, at the side of a map. */
export const FloorListView = () => (
  <View style={[styles.frame, { left: scaleSize(10), top: Math.min(scaleSize(300), 160) }]}>
    <OVFloorListView />
  </View>
)

const styles = StyleSheet.create({
  frame: { position: 'absolute', bottom: 0, width: 76, pointerEvents: 'box-none' },
})
