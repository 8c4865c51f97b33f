/*
 * Draws the list, tree and progress components with sample data that is built once when the module
 * loads. Labels and icons are taken from the current words and theme at rendering. Presses are
 * reported through `say`, and the bar's progress is set through its ref after mounting. Lists get
 * boxes of fixed height, so that they scroll inside the page and not with it.
 */
import { useEffect, useRef } from 'react'
import { StyleSheet, View } from 'react-native'
import { getPublicAssets, getThemeAssets } from '@/assets'
import { DatasetType } from '@/bridge/EngineBridge'
import {
  ColorScheme,
  IndicatorLoading,
  InfoView,
  LayerItem,
  LinkageList,
  ListItem,
  MTBtn,
  PieProgress,
  Progress,
  type ProgressHandle,
  RowList,
  TableList,
  TreeList,
} from '@/components'
import { words } from '@/language'
import { Sample } from './Sample'
import { say } from './say'

/**
 * Builds 100,000 strings at import, "Hydrant 1" to "Hydrant 100000", so that rendering again
 * passes RowList the same array instead of making it anew.
 */
const hydrants = Array.from({ length: 100_000 }, (_, index) => `Hydrant ${index + 1}`)
/**
 * Three sources with four children each. A child repeats its source's name in `parentTitle` and
 * `datasourceName`, and also in its title, which keeps the twelve titles distinct. Only index 1
 * has `hasSelect`, for example "Cranes Harbour".
 */
const datasources = ['Harbour', 'Roads of the northern district', 'Trees'].map((parentTitle) => ({
  title: parentTitle,
  data: ['Quays', 'Cranes', 'Bollards', 'Lights'].map((name, index) => ({
    title: `${name} ${parentTitle}`,
    parentTitle,
    datasourceName: parentTitle,
    index,
    hasSelect: index === 1,
  })),
}))
/**
 * Each node keeps its attributes under `$` and its children in `childGroups`, which a leaf leaves
 * out. Roads is the one node with children, and the long footpath name shows how a row copes with
 * text that may not fit.
 */
const template = [
  {
    $: { code: '100', name: 'Roads', type: 'Line' },
    childGroups: [
      { $: { code: '110', name: 'Main road', type: 'Line' } },
      { $: { code: '120', name: 'Footpath between the allotments and the old harbour', type: 'Line' } },
    ],
  },
  { $: { code: '200', name: 'Buildings', type: 'Region' } },
  { $: { code: '300', name: 'Hydrants', type: 'Point' } },
]

export function Lists() {
  const { Prompt, Profile, Map_Main_Menu } = words()
  const { functionBar, mapTools } = getThemeAssets()
  const bar = useRef<ProgressHandle>(null)
  // The progress is assigned as a property of the handle, which exists only after mounting. The
  // plain check is needed because optional chaining can't stand on the left of an assignment.
  useEffect(() => {
    if (bar.current) bar.current.progress = 0.7
  }, [])
  // `tools` and `titles` are matched by position, so a change to one needs the same change to the
  // other.
  const tools = [functionBar.icon_tool_start, functionBar.icon_tool_style, functionBar.icon_tool_edit]
  const titles = [Map_Main_Menu.START, Map_Main_Menu.STYLE, Map_Main_Menu.TOOLS]
  // At 56 a row, the hydrants are 5,600,000 high in a box of 260, where fewer than five full rows
  // fit. TableList gets 3 × 3 + 1 = 10 cells, which four columns split into 4, 4 and 2. If
  // `cellIndex` counts through all the data, the last cell is 9, and 9 % 3 = 0 pairs the first
  // title with `tools[0]`. The pies at 0.99 and 1 show nearly full beside full.
  return (
    <>
      <Sample name="RowList: 100,000 rows">
        <View style={styles.list}>
          <RowList
            data={hydrants}
            rowHeight={56}
            renderRow={(title, index) => <ListItem title={title} value={index} onPress={() => say(title)} />}
          />
        </View>
      </Sample>
      <Sample name="TableList">
        <View style={styles.table}>
          <TableList
            column={4}
            data={[...tools, ...tools, ...tools, tools[0]]}
            renderCell={({ item, cellIndex }) => <MTBtn image={item} title={titles[cellIndex % 3]} />}
          />
        </View>
      </Sample>
      <Sample name="TreeList">
        <View style={styles.list}>
          <TreeList data={template} separator onPress={say} />
        </View>
      </Sample>
      <Sample name="LinkageList: single, several with a dragged line">
        <View style={styles.list}>
          <LinkageList data={datasources} titles={[Profile.DATA, Profile.MAP]} onRightPress={say} />
        </View>
        <View style={styles.list}>
          <LinkageList isMultiple adjustmentWidth data={datasources} titles={[Profile.DATA, Profile.MAP]} />
        </View>
      </Sample>
      <Sample name="ListItem, LayerItem">
        <View style={styles.wide}>
          <ListItem
            icon={mapTools.rightbar_tool_style}
            title={Profile.MAP}
            value="Harbour"
            type="arrow"
            onPress={() => say(1)}
          />
          <ListItem title={Profile.DATA} value="12.5 MB" />
          <LayerItem data={{ type: DatasetType.REGION, name: 'Parcels' }} onPress={say} />
          <LayerItem data={{ type: DatasetType.POINT, name: 'Hydrants' }} onPress={say} />
        </View>
      </Sample>
      <Sample name="Progress, PieProgress, IndicatorLoading, ColorScheme">
        <View style={styles.wide}>
          <Progress ref={bar} />
          <View style={styles.row}>
            <PieProgress progress={0.3} />
            <PieProgress progress={0.99} />
            <PieProgress progress={1} />
            <IndicatorLoading title={Prompt.LOADING} flexDirection="row" />
          </View>
          <ColorScheme
            colors={[
              { r: 44, g: 123, b: 182 },
              { r: 255, g: 255, b: 191 },
              { r: 215, g: 25, b: 28 },
            ]}
          />
        </View>
      </Sample>
      <Sample name="InfoView">
        <InfoView image={getPublicAssets().attribute.info_no_attribute} title={Prompt.NO_SEARCH_RESULTS} />
      </Sample>
    </>
  )
}

/**
 * `list` and `table` bound the height of what scrolls in them; `wide` leaves the height to its
 * content.
 */
const styles = StyleSheet.create({
  list: { width: '100%', height: 260, borderWidth: 1, borderColor: '#DBDFE5' },
  table: { width: '100%', height: 300, borderWidth: 1, borderColor: '#DBDFE5' },
  wide: { width: '100%', gap: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
})
