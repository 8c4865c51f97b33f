import { type ReactNode, useEffect, useRef, useState } from 'react'
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { wantsCalm } from '@/components/glide'
import { look } from '@/components/look'
import { words } from '@/components/words'
import { useStore } from '@/store'
import { color, size } from '@/styles'
import { mapWays } from '../../mapModule'
import type { ToolBarShell } from '../ToolBarShell'
import { loadSymbols } from './loadSymbols'
import { PlotGroupPage, PlotLibraryPage, PlotSymbolPage } from './PlotPages'
import { SymbolGroupPage, SymbolPage } from './SymbolPages'
import { TemplateGroupPage, TemplateSymbolPage } from './TemplatePages'

export interface TabPageProps {
  shell: ToolBarShell
  goToPage(index: number): void
}

interface Tab {
  title: string
  page: (props: TabPageProps) => ReactNode
}

function tabsFor(isPlotting: boolean, hasTemplate: boolean): readonly Tab[] {
  const { COLLECTION_RECENT, COLLECTION_SYMBOL, COLLECTION_GROUP, PLOTTING_LIB } = words().Map_Main_Menu
  if (isPlotting)
    return [
      { title: COLLECTION_RECENT, page: (props) => <PlotSymbolPage {...props} isRecent /> },
      { title: COLLECTION_SYMBOL, page: (props) => <PlotSymbolPage {...props} /> },
      { title: COLLECTION_GROUP, page: (props) => <PlotGroupPage {...props} /> },
      { title: PLOTTING_LIB, page: (props) => <PlotLibraryPage {...props} /> },
    ]
  const [List, Groups] = hasTemplate ? [TemplateSymbolPage, TemplateGroupPage] : [SymbolPage, SymbolGroupPage]
  return [
    { title: COLLECTION_RECENT, page: (props) => <List {...props} isRecent /> },
    { title: COLLECTION_SYMBOL, page: (props) => <List {...props} /> },
    { title: COLLECTION_GROUP, page: (props) => <Groups {...props} /> },
  ]
}

/** What to draw with: symbols, the kinds of the map's template, or plot symbols. A finger swipes from page to page. */
export function SymbolTabs({ shell }: { shell: ToolBarShell }) {
  const { name, Template } = useStore(({ map }) => map.currentMap)
  const isPlotting = Boolean(mapWays().hasPlots)
  const tabs = tabsFor(isPlotting, Boolean(Template))
  const [current, setCurrent] = useState(1)
  const [width, setWidth] = useState(0)
  const pages = useRef<ScrollView>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another map has other symbols
  useEffect(() => void loadSymbols(), [name, Template])
  // biome-ignore lint/correctness/useExhaustiveDependencies: the page stays the same when the width changes
  useEffect(() => pages.current?.scrollTo({ x: current * width, animated: false }), [width])

  function goToPage(index: number) {
    setCurrent(index)
    pages.current?.scrollTo({ x: index * width, animated: !wantsCalm() })
  }
  return (
    <View style={styles.tabs}>
      <View role="tablist" style={styles.bar}>
        {tabs.map(({ title }, index) => (
          <Pressable
            key={title}
            role="tab"
            aria-selected={index === current}
            onPress={() => goToPage(index)}
            style={[styles.tab, index === current && styles.chosen]}
          >
            <Text
              numberOfLines={1}
              style={[styles.title, { fontSize: size.fontSize.fontSizeMd }, index === current && styles.bold]}
            >
              {title}
            </Text>
          </Pressable>
        ))}
      </View>
      <ScrollView
        ref={pages}
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={50}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        onScroll={({ nativeEvent }) =>
          width > 0 && setCurrent(Math.round(nativeEvent.contentOffset.x / width))
        }
        style={styles.pages}
      >
        {tabs.map(({ title, page }, index) => (
          <View key={title} inert={index !== current} style={{ width }}>
            {page({ shell, goToPage })}
          </View>
        ))}
      </ScrollView>
    </View>
  )
}

const styles = StyleSheet.create({
  tabs: { flex: 1, backgroundColor: look.surface },
  bar: { height: 50, flexDirection: 'row', backgroundColor: look.held },
  tab: { flex: 1, paddingHorizontal: 4, alignItems: 'center', justifyContent: 'center' },
  chosen: { borderBottomWidth: 3, borderColor: color.item_selected_bg, backgroundColor: look.surface },
  title: { color: look.ink },
  bold: { fontWeight: 'bold' },
  pages: { flex: 1 },
})
