import type { ComponentType } from 'react'
import { StyleSheet, Text, View } from 'react-native'

/** Views of areas that aren't built yet. Each shows a notice in its place. */
export const {
  OVCallOut,
  OVRLegendView,
  OVLayerListView,
  OVScaleView,
  OVArView,
  OVFloorListView,
  OVBarChartView,
  OVLineChartView,
  OVPieChartView,
  OVInstrumentChartView,
  OVPlotView,
  OVWorkspaceManagerView,
} = new Proxy({} as { [name: string]: ComponentType<Record<string, unknown>> }, {
  get: (_, name) => () => (
    <View style={styles.notice}>
      <Text>{String(name)} isn't available yet</Text>
    </View>
  ),
})

const styles = StyleSheet.create({
  notice: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 16 },
})
