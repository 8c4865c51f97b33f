import { type ReactNode, useLayoutEffect, useRef, useState } from 'react'
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { color, size } from '@/styles'
import { wantsCalm } from './glide'
import { look } from './look'

export interface SwipeTab {
  title: string
  /** Lies over the corner of the title. */
  mark?: ReactNode
  page: (goToPage: (index: number) => void) => ReactNode
}

export interface SwipeTabsProps {
  tabs: readonly SwipeTab[]
  start?: number
  /** Another page came into view. */
  onChange?: (index: number) => void
}

/** Pages side by side under their titles. A finger swipes from one to the next. */
export function SwipeTabs({ tabs, start = 0, onChange }: SwipeTabsProps) {
  const [current, setCurrent] = useState(start)
  const [width, setWidth] = useState(0)
  const pages = useRef<ScrollView>(null)
  /** The page whose title was tapped, until it has come: those that pass on the way aren't meant. */
  const goal = useRef<number>(undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the page stays the same when the width changes
  useLayoutEffect(() => pages.current?.scrollTo({ x: current * width, animated: false }), [width])

  function show(index: number) {
    if (index === current) return
    setCurrent(index)
    onChange?.(index)
  }
  function follow(index: number) {
    if (goal.current !== undefined && index !== goal.current) return
    goal.current = undefined
    show(index)
  }
  function goToPage(index: number) {
    goal.current = index
    show(index)
    pages.current?.scrollTo({ x: index * width, animated: !wantsCalm() })
  }
  const letters = tabs.reduce((sum, { title }) => sum + title.length, 0)
  // A bold letter is about two thirds as wide as it is high.
  const fontSize = Math.min(
    size.fontSize.fontSizeMd,
    Math.max(11, (width - 8 * tabs.length) / letters / 0.68),
  )
  return (
    <View style={styles.tabs}>
      <View role="tablist" style={styles.bar}>
        {tabs.map(({ title, mark }, index) => (
          <Pressable
            key={title}
            role="tab"
            aria-selected={index === current}
            aria-label={title}
            onPress={() => goToPage(index)}
            style={[styles.tab, index === current && styles.chosen]}
          >
            <Text numberOfLines={1} style={[styles.title, { fontSize }, index === current && styles.bold]}>
              {title}
            </Text>
            {mark}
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
        onTouchStart={() => {
          goal.current = undefined
        }}
        onScroll={({ nativeEvent: { contentOffset, layoutMeasurement } }) => {
          // While the device is turned, the pages move without a finger.
          if (width > 0 && Math.abs(layoutMeasurement.width - width) < 1)
            follow(Math.round(contentOffset.x / width))
        }}
        style={styles.pages}
      >
        {tabs.map(({ title, page }, index) => (
          <View
            key={title}
            role="tabpanel"
            aria-label={title}
            tabIndex={0}
            inert={index !== current}
            style={{ width }}
          >
            {page(goToPage)}
          </View>
        ))}
      </ScrollView>
    </View>
  )
}

const styles = StyleSheet.create({
  tabs: { flex: 1, backgroundColor: look.surface },
  bar: { height: 50, flexDirection: 'row', backgroundColor: look.held },
  // The longer the title, the wider.
  tab: {
    flexGrow: 1,
    flexShrink: 1,
    paddingHorizontal: 4,
    alignItems: 'center',
    justifyContent: 'center',
    outlineOffset: -3,
  },
  chosen: { borderBottomWidth: 3, borderColor: color.accent, backgroundColor: look.surface },
  title: { color: look.ink },
  bold: { fontWeight: 'bold' },
  pages: { flex: 1 },
})
