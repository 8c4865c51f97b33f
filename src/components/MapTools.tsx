/*
 * Offers a scrolling row of map tools and a small bar for a measured result. A press looks up its
 * title in `kinds`; if it has one, the shared flag flips and the parent hears the new state and
 * the kind. The parent does the opening and closing, as nothing here draws the pop-up.
 */
import { type Ref, useImperativeHandle, useState } from 'react'
import { ScrollView, StyleSheet, Text, View, type ViewProps } from 'react-native'
import { getThemeAssets, getToolAssets } from '@/assets'
import { MTBtn } from './Button/MTBtn'
import { look } from './look'

/** The first title of each that opens a pop-up names its kind. */
const kinds: Record<string, string> = { 新建图层: 'add_layer', 数据分析: 'analyst', 工具: 'tools' }

/** All of these rows open and close the same pop-up. */
let isShown = false

/** What can be done with a map. */
export function MapTools({ POP_List }: { POP_List?(isShown: boolean, kind: string): void }) {
  const { list, collection, edit, tools } = getToolAssets()
  const { analysis_analyst } = getThemeAssets().analyst
  // The titles serve as React keys and as the keys of `kinds`, so they must stay unique and match
  // it letter for letter.
  const buttons = [
    ...([
      ['新建图层', list.add] as const,
      ['数据采集', collection.start],
      ['数据编辑', edit.editNodes],
    ] as const),
    ...([
      ['地图管理', list.map],
      ['数据管理', list.datasource],
    ] as const),
    ...([
      ['数据分析', analysis_analyst],
      ['工具', tools.length],
    ] as const),
  ]
  function press(title: string) {
    const kind = kinds[title]
    // Titles without a kind, such as 数据采集, end here and leave the flag alone.
    if (!kind) return
    // The flag lives outside the component, so it outlasts an unmount. It doesn't depend on the
    // kind: 新建图层 reports true, and 工具 pressed next reports false.
    isShown = !isShown
    POP_List?.(isShown, kind)
  }
  return (
    <ScrollView horizontal contentContainerStyle={styles.row}>
      {buttons.map(([title, image]) => (
        <MTBtn key={title} title={title} image={image} onPress={() => press(title)} />
      ))}
    </ScrollView>
  )
}

export const LayerManagerTab = () => <View style={styles.tab} />

interface MeasureProps extends ViewProps {
  /** `_showtext` says whether the result is an area. */
  ref?: Ref<{ _showtext(isArea: boolean): void }>
  result: number
}

/** What was measured, to the centimetre. */
export function PopMeasureBar({ ref, result, ...box }: MeasureProps) {
  // Results count as lengths until `_showtext(true)` is called.
  const [isArea, setArea] = useState(false)
  useImperativeHandle(ref, () => ({ _showtext: setArea }))
  // 12.346 shows as "12.35m", and 12.3 stays "12.3m" without a padded zero. A `style` among the
  // caller's props replaces the one here instead of adding to it.
  return (
    <View style={styles.measured} {...box}>
      <Text style={styles.ink}>{`${Math.round(result * 100) / 100}${isArea ? '㎡' : 'm'}`}</Text>
    </View>
  )
}

const styles = StyleSheet.create({
  row: {
    minWidth: '100%',
    paddingHorizontal: 10,
    gap: 10,
    justifyContent: 'space-around',
    borderTopWidth: 1,
    borderColor: look.line,
  },
  tab: { flex: 1, borderBottomWidth: 1, borderColor: look.line },
  measured: { minWidth: 110, height: 40, alignItems: 'center', justifyContent: 'center' },
  ink: { color: look.ink },
})
