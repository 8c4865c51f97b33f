import type { ReactNode } from 'react'
import { type ImageSourcePropType, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { letters } from '@/platform/letters'
import { size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { look } from '../look'
import { isAcross, useDevice } from '../useDevice'
import { widestWord } from '../widestWord'
import { MainTabBarItem } from './MainTabBarItem'

export interface Tab {
  key: string
  title: string
  image?: ImageSourcePropType
  /** While it is selected. */
  selectedImage?: ImageSourcePropType
  selected: boolean
  onPress(): void
  /** Lies over the picture. */
  mark?: ReactNode
}

/** The width of the bar when the device lies across: its longest word is "Paramètres", bold while it is selected. */
export const barWidth = () => letters(Math.max(92, scaleSize(96)))

interface TabBarProps {
  tabs: readonly Tab[]
  style?: StyleProp<ViewStyle>
  /** One tab below the other, however the device lies. */
  isColumn?: boolean
}

/** Leads from one page to its neighbours: below the page, or at its right when the device lies across. */
export function TabBar({ tabs, style, isColumn }: TabBarProps) {
  const device = useDevice()
  const across = isColumn ?? isAcross(device)
  const titles = tabs.map(({ title }) => title)
  // Letters are bold while their tab is selected, and signs stay together.
  const fitting = device.width / tabs.length / widestWord(titles, 0.72, 1.1)
  const fontSize = Math.min(size.fontSize.fontSizeXs, across ? letters(12) : fitting)
  return (
    <View
      role="tablist"
      style={[styles.bar, across ? [styles.column, { width: barWidth() }] : styles.row, style]}
    >
      {tabs.map(({ key, mark, selected, onPress, ...item }) => (
        <MainTabBarItem
          key={key}
          item={item}
          selected={selected}
          onPress={onPress}
          renderExtra={() => mark}
          fontSize={fontSize}
        />
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  bar: { backgroundColor: look.surface, borderColor: look.line },
  row: { width: '100%', minHeight: 64, flexDirection: 'row', borderTopWidth: 1 },
  column: { height: '100%', borderLeftWidth: 1 },
})
