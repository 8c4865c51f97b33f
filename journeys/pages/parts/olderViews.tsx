/*
 * Builds React nodes for the older views, each method preparing its engine objects through the
 * bridge and then returning the node for its caller to mount. The creating calls are asynchronous
 * and are awaited before any JSX is made, so the views get finished objects as props. Methods that
 * work on an open map take its control, while the chart page brings all its own values. Nothing is
 * kept between calls here, but the map, plot and workspace methods change the engine or the file
 * store as they run.
 */
import type { ReactNode } from 'react'
import { ScrollView, Text, View } from 'react-native'
import {
  BarChartData,
  BarChartDataItem,
  ChartPoint,
  ColorScheme,
  GridHotChart,
  LineChartData,
  type MapControl,
  OMap,
  OVBarChartView,
  OVCallOut,
  OVFloorListView,
  OVInstrumentChartView,
  OVLayerListView,
  OVLineChartView,
  OVPieChartView,
  OVPlotView,
  OVRLegendView,
  OVScaleView,
  OVWorkspaceManagerView,
  PieChartData,
  PolymerChart,
  RelationalChartPoint,
  RelationalPointChart,
} from '../../../src/bridge/EngineBridge'
import { native } from '../../../src/bridge/registry'
import {
  CollectionKind,
  DrawerView,
  LeftToolbar,
  MapTools,
  PopMeasureBar,
  SecureInput,
} from '../../../src/older/screens/workspace'
import { files } from '../../../src/platform/files/files'

/** Views and charts that callers of the engine's objects put on the screen, with something to show. */
export const olderViews = {
  // Heat, cluster and relation charts are made on the given control one after the other, since
  // each needs its points before it gets data. The node returned holds only the lists, legend,
  // callout and scale; the charts themselves belong to the control.
  async map(control: MapControl): Promise<ReactNode> {
    const scheme = await new ColorScheme().createObj()
    await scheme!.setColors([
      [255, 224, 130],
      [251, 140, 0],
      [183, 28, 28],
    ])
    // Two segment values go with the three colours above, and the points below carry values from 1
    // to 5.
    await scheme!.setSegmentValue([4, 7])
    const heat = await new GridHotChart().createObj(control)
    await heat!.setColorScheme(scheme!)
    await heat!.setTitle('Wells')
    await (await heat!.getLegend())!.setOrient(true)
    // The remainders by 8 and 7 repeat together only after 56 steps, so the 40 points all have
    // different places. Point 9, for instance, has the value 5 and lies at 0.0002, 0.0016.
    const places = Array.from({ length: 40 }, (_, n) =>
      new ChartPoint().createObj(1 + (n % 5), 0.0002 * (n % 8), 0.0012 + 0.0002 * (n % 7)),
    )
    await heat!.addChartData(await Promise.all(places))
    const clusters = await new PolymerChart().createObj(control)
    // The first three points share one place and the fourth lies 0.0004 beside them, so there is
    // something to gather and something close by.
    const near = [0, 0, 0, 1].map((right, n) =>
      new ChartPoint().createObj(n, 0.0014 + 0.0004 * right, 0.0002),
    )
    await clusters!.addChartData(await Promise.all(near))
    const ways = await new RelationalPointChart().createObj(control)
    // The first of the three points becomes the origin and the rest its relations. Name and
    // relations are set before the chart gets the origin, which is the only point handed over.
    const [from, ...others] = await Promise.all(
      [0, 1, 2].map((n) =>
        new RelationalChartPoint().createObj(n, 0.0018 + 0.0006 * n, 0.0006 + 0.0008 * (n % 2)),
      ),
    )
    await from!.setRelationalName('Depot')
    await from!.setRelationalPoints(others.map((each) => each!))
    await ways!.addChartData(from!)
    await ways!.setAnimation(true)
    await OMap.viewEntire()
    // With box-none the outer view takes no touches itself, so those beside its children reach
    // what lies beneath.
    return (
      <View style={{ flex: 1, pointerEvents: 'box-none' }}>
        <OVFloorListView />
        <View style={{ position: 'absolute', left: 12, bottom: 50, width: 190, height: 200 }}>
          <OVRLegendView />
        </View>
        <View style={{ position: 'absolute', right: 12, top: 12, width: 150, height: 200 }}>
          <OVLayerListView />
        </View>
        <OVCallOut style={{ position: 'absolute', left: 150, top: 300 }}>
          <Text>Here</Text>
        </OVCallOut>
        <OVScaleView style={{ position: 'absolute', left: 12, bottom: 12 }} />
      </View>
    )
  },

  async charts(): Promise<ReactNode> {
    const months = ['January', 'May', 'September']
    // Pairs each value with the month at the same index, so a list must not be longer than the
    // three months.
    const bars = (values: number[]) =>
      Promise.all(values.map((value, n) => new BarChartDataItem().createObj(value, months[n])))
    // Promise.all keeps the order of the entries, so the first group is Wells, which the second
    // bar chart shows alone. Springs ends in -3 to bring a bar below zero.
    const groups = await Promise.all(
      Object.entries({ Wells: [12, 30, 18], Springs: [4, 22, -3] }).map(async ([name, values]) =>
        new BarChartData().createObj(
          name,
          (await bars(values)).map((bar) => bar!),
        ),
      ),
    )
    // Both lines hold six values, so the constant limit of 4 runs beside the level for its whole
    // length.
    const lines = await Promise.all([
      new LineChartData().createObj('Level', [3.1, 3.4, 2.8, 4.2, 5.0, 4.1], [31, 95, 208], 7),
      new LineChartData().createObj('Limit', [4, 4, 4, 4, 4, 4], [194, 65, 12]),
    ])
    const slices = await Promise.all([5, 3, 2].map((value) => new PieChartData().createObj(value)))
    // Labels go by index and the values add up to 10: Oak has 5 of 10, Beech 3 and Pine 2.
    await Promise.all(slices.map((slice, n) => slice!.setLabel(['Oak', 'Beech', 'Pine'][n]!)))
    return (
      <ScrollView style={{ flex: 1, backgroundColor: '#FFFFFF' }}>
        <OVBarChartView
          data={groups.map((each) => each!)}
          title="Depth"
          yAxisTitle="Metres"
          xAxisTitle="Month"
        />
        <OVBarChartView data={[groups[0]!]} title="Lying" isValueAlongXAxis />
        <OVLineChartView
          chartDatas={lines.map((each) => each!)}
          title="River"
          allowsUserInteraction
          yAxisTitle="Metres"
        />
        <OVPieChartView chartDatas={slices.map((each) => each!)} title="Trees" />
        <OVInstrumentChartView title="Pressure" value={6.5} maxValue={10} />
      </ScrollView>
    )
  },

  async plots(control: MapControl): Promise<ReactNode> {
    // The library is opened by its path in the file store, so the fetched text has to be written
    // there first.
    const path = '/Quorvi/Markers.plot'
    const answer = await fetch('/defaults/Data/Plotting/PlotLibData/Symbol/Markers.plot')
    await files.write(path, await answer.text())
    // The answer is keyed by library name, and the key Markers matches the name of the file. Its
    // number is the id the plot view asks for.
    const { Markers } = (await native('OPlot').initPlotSymbolLibrary([path])) as { Markers: number }
    return (
      <View style={{ position: 'absolute', insetInline: 0, bottom: 0, backgroundColor: '#FFFFFF' }}>
        <OVPlotView libId={Markers} mapCtr={control} />
      </View>
    )
  },

  async toolbars(control: MapControl): Promise<ReactNode> {
    // A missing map or layer ends as undefined here, also where the bridge answers null, and the
    // edit layer then has no id.
    const wells = (await (await control.getMap())?.getLayer('Wells@Field')) ?? undefined
    const editLayer = { id: wells?._OVLayerId, name: 'Wells@Field', type: 1, layer: wells }
    return (
      <View style={{ flex: 1, pointerEvents: 'box-none' }}>
        <LeftToolbar type={CollectionKind.POINT_HAND} mapControl={control} editLayer={editLayer} />
        <DrawerView
          title="Tools"
          thresholds={[200, 400]}
          heightChangeListener={({ drawerHeight }) => drawerHeight}
        >
          <MapTools />
          <PopMeasureBar result={12.345} />
          <SecureInput password placeholder="Portal" />
        </DrawerView>
      </View>
    )
  },

  async workspace(): Promise<ReactNode> {
    const path = '/Quorvi/User/Customer/Data/Works/Works.ovwu'
    // The map is saved under this name first, because the export asks for it by the same name. The
    // view then reads the very path that was exported to.
    await OMap.saveMapName('Legacy')
    await OMap.exportWorkspace(['Legacy'], path, true)
    return <OVWorkspaceManagerView path={path} />
  },
}
