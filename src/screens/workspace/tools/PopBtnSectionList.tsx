/*
 * Draws a row of tabs and, below it, a grid with the operations of the current tab. It keeps no
 * state: presses are reported to the owner, and the marks change only when the owner passes a new
 * index or key. This lets different toolbars share the layout while each decides what a press
 * means.
 */
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { MTBtn } from '@/components'
import { look } from '@/components/look'
import { color, size } from '@/styles'
import type { Category, Operation } from './operations'

interface Props {
  /**
   * The keys serve as React keys, so they must be unique among the categories and, within one
   * category, among its operations.
   */
  data: readonly Category[]
  /**
   * An index without a category marks no tab and leaves the grid empty.
   */
  currentIndex: number
  /** The operation that is under way. */
  currentSubKey?: string
  /**
   * Sets the width of a cell as a share of the row: the default of 4 gives 25%, and a fifth
   * operation wraps to the next row.
   */
  columns?: number
  /**
   * Gets the position in data, which the owner is expected to pass back as currentIndex once it
   * accepts the change.
   */
  operationAction(index: number): void
  onOperation(operation: Operation): void
}

/** Categories, and below them what the current one offers. */
export function PopBtnSectionList({ data, currentIndex, columns = 4, ...props }: Props) {
  return (
    <View style={styles.list}>
      <ScrollView horizontal role="tablist" contentContainerStyle={styles.tabs}>
        {data.map(({ key }, index) => (
          <PopCategoryBtn
            key={key}
            title={key}
            selected={index === currentIndex}
            btnClick={() => props.operationAction(index)}
          />
        ))}
      </ScrollView>
      <View style={styles.grid}>
        {data[currentIndex]?.operations.map((operation) => (
          <View key={operation.key} style={[styles.cell, { width: `${100 / columns}%` }]}>
            <MTBtn
              title={operation.title}
              image={operation.image}
              selected={operation.key === props.currentSubKey}
              selectMode={operation.isFlash ? 'flash' : 'normal'}
              onPress={() => props.onOperation(operation)}
            />
          </View>
        ))}
      </View>
    </View>
  )
}

interface CategoryProps {
  title: string
  selected: boolean
  btnClick(): void
}

/**
 * The line below the title is there for each tab and merely gains colour when selected, so the
 * tabs keep their height.
 */
function PopCategoryBtn({ title, selected, btnClick }: CategoryProps) {
  return (
    <Pressable role="tab" aria-selected={selected} onPress={btnClick} style={styles.tab}>
      <Text
        style={[styles.title, { fontSize: size.fontSize.fontSizeLg }, selected && { color: color.blue2 }]}
      >
        {title}
      </Text>
      <View style={[styles.line, selected && { backgroundColor: color.blue2 }]} />
    </Pressable>
  )
}

/**
 * The minimum width of 100% spreads a few tabs over the whole row, while a wider set can still
 * scroll.
 */
const styles = StyleSheet.create({
  list: { backgroundColor: look.surface },
  tabs: { minWidth: '100%', justifyContent: 'space-around' },
  tab: { minHeight: 48, paddingHorizontal: 12, alignItems: 'center', justifyContent: 'center' },
  title: { color: look.ink },
  line: { height: 3, marginTop: 4, alignSelf: 'stretch' },
  grid: { paddingVertical: 10, flexDirection: 'row', flexWrap: 'wrap' },
  cell: { paddingVertical: 6, alignItems: 'center' },
})
