/*
 * Shows sections of equally high rows in one scroll view and keeps the choices made in them. Props
 * fill the sections state; taps replace it with new arrays and then report to the parent through
 * callbacks. From that state a layout is derived that holds the visible rows, offset and height of
 * each section, and both drawing and scrolling to a place rely on it. Since rows are placed by
 * arithmetic, a row that is not one rowHeight high would break the layout.
 */
import { type ReactNode, type Ref, useImperativeHandle, useMemo, useRef, useState } from 'react'
import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { EmptyView } from '@/components'
import { letters } from '@/platform/letters'
import { screen } from '@/utils/screen'
import type { SelectList } from '../FunctionModule'
import { SectionHeader } from './SectionHeader'
import { SectionRow } from './SectionRow'
import type { ToolbarListSection, ToolbarRow } from './section'
import { isAllSelected, selectListOf, toggleAll, toggleRow } from './selectList'

/**
 * The index points into section.data, hidden rows included, and not into the rows as drawn.
 */
interface RowTap {
  item: ToolbarRow
  index: number
  section: ToolbarListSection
  /** Only in a list of many choices, after the tap. */
  selectList?: SelectList
}

export interface ToolBarSectionListHandle {
  getSelectList(): SelectList
  /** The first row of a section that bears this text in one of its names. */
  getItemByTitle(sectionTitle: string, value: string): ToolbarRow | null
  scrollToLocation(place: { sectionIndex: number; itemIndex: number; animated?: boolean }): void
}

export interface ToolBarSectionListProps {
  ref?: Ref<ToolBarSectionListHandle>
  sections: readonly ToolbarListSection[]
  /** Many rows can be chosen. */
  listSelectable?: boolean
  itemAction?(tap: RowTap): void
  /** All rows were chosen at once, or given up. */
  listSelectableAction?(change: { selectList: SelectList }): void
  headerAction?(tap: { section: ToolbarListSection }): void
  /**
   * A result of null or undefined falls back to the usual row. Rows drawn by this function get no
   * press handling from the list.
   */
  renderItem?(row: { item: ToolbarRow; index: number; section: ToolbarListSection }): ReactNode
  renderSectionHeader?(header: { section: ToolbarListSection }): ReactNode
  style?: StyleProp<ViewStyle>
}

/** As many rows as "No data" and the way to some need. */
const emptyRows = 2

/** Rows under headers that stay in sight. However many there are, only those around the eye are drawn. */
export function ToolBarSectionList(props: ToolBarSectionListProps) {
  const { listSelectable = false } = props
  const [given, setGiven] = useState(props.sections)
  const [sections, setSections] = useState(props.sections)
  const [hidesSystemFields, setHides] = useState(true)
  const [top, setTop] = useState(0)
  // The screen's height stands in until onLayout reports the real one, so the first drawing
  // already has rows.
  const [height, setHeight] = useState(() => screen.getScreenHeight())
  const list = useRef<ScrollView>(null)
  // Setting state while rendering makes React start over before it draws children, so old sections
  // are not shown with new props. The comparison is by identity: a new array from the parent
  // discards the choices made here, even if its content is equal.
  if (given !== props.sections) {
    setGiven(props.sections)
    setSections(props.sections)
  }

  const rowHeight = letters(64)
  // With rows of 64, five rows make a section (1 + 5) * 64 = 384 high, the 1 being its header. An
  // empty one takes 3 * 64 = 192, or just 64 when emptyText is ''. The index is taken before
  // filtering, so that a tap still finds its row in section.data while system fields are hidden.
  const shown = useMemo(() => {
    let next = 0
    return sections.map((section) => {
      const rows = section.data
        .map((item, index) => ({ item, index }))
        .filter(({ item }) => !(section.expressionType && hidesSystemFields && item.isSystemField))
      const above = next
      const isEmpty = rows.length === 0 && section.emptyText !== ''
      const height = (1 + (isEmpty ? emptyRows : rows.length)) * rowHeight
      next += height
      return { section, rows, above, height, isEmpty, isAll: isAllSelected(section) }
    })
  }, [sections, hidesSystemFields, rowHeight])

  // Without a dependency list the handle is renewed on each render, so its methods see the current
  // sections and layout.
  useImperativeHandle(props.ref, () => ({
    getSelectList: () => selectListOf(sections),
    getItemByTitle: (sectionTitle, value) =>
      sections
        .find(({ title }) => title === sectionTitle)
        ?.data.find(({ colorSchemeName, expression, datasetName, name, title }) =>
          [colorSchemeName, expression, datasetName, name, title].includes(value),
        ) ?? null,
    // The offset leaves out the header's own height, because the sticky header covers that strip.
    // In a section that begins at 640, item 3 scrolls to 640 + 3 * 64 = 832; its row starts at
    // 896, right below the header. Here itemIndex counts rows as drawn, and an unknown section
    // counts as beginning at 0.
    scrollToLocation: ({ sectionIndex, itemIndex, animated = true }) =>
      list.current?.scrollTo({ y: (shown[sectionIndex]?.above ?? 0) + itemIndex * rowHeight, animated }),
  }))

  function press(section: ToolbarListSection, index: number) {
    const tap = { item: section.data[index]!, index, section }
    if (!listSelectable) return props.itemAction?.(tap)
    // The new list is passed on directly, as the state changes with the next render. The item in
    // the tap is still the row from before, while selectList already reflects the change. Outside
    // the first section toggleRow changes nothing, yet the tap is reported.
    const next = toggleRow(sections, section, index)
    setSections(next)
    props.itemAction?.({ ...tap, selectList: selectListOf(next) })
  }
  function selectAll(section: ToolbarListSection) {
    const next = toggleAll(sections, section)
    // toggleAll hands back the same array for any section but the first; then there is nothing to
    // draw or report.
    if (next === sections) return
    setSections(next)
    props.listSelectableAction?.({ selectList: selectListOf(next) })
  }

  // In a view 640 high, an offset of 500 is stored as floor(500 / 320) * 320 = 320. Setting the
  // same number again causes no new drawing.
  return (
    <ScrollView
      ref={list}
      style={[styles.list, props.style]}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={1}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      // Half pages at a time, so that most steps of a movement draw nothing.
      onScroll={({ nativeEvent }) =>
        setTop(Math.floor(nativeEvent.contentOffset.y / (height / 2)) * (height / 2))
      }
    >
      {shown.map(({ section, rows, above, height: sectionHeight, isEmpty, isAll }, place) => {
        // Drawing starts one view above top. With top 1280, height 640, above 0 and rows of 64,
        // first is 10 and last is 45. Without the 0 as a lower bound, slice would count negative
        // numbers from the end and draw the wrong rows.
        const first = Math.max(0, Math.floor((top - height - above) / rowHeight))
        // The real offset may lie up to half a view past top, so the visible part can end at 1.5
        // heights; the rest of the 2.5 is one view in reserve.
        const last = Math.max(0, Math.ceil((top + 2.5 * height - above) / rowHeight))
        return (
          <View
            key={`${section.title} ${place}`}
            // Nothing lies below the last one, so its words may take more room.
            style={{ [place < shown.length - 1 ? 'height' : 'minHeight']: sectionHeight }}
          >
            <View style={[styles.header, { height: rowHeight }]}>
              {props.renderSectionHeader?.({ section }) ?? (
                <SectionHeader
                  section={section}
                  isAllSelected={isAll}
                  hidesSystemFields={hidesSystemFields}
                  onPress={() => props.headerAction?.({ section })}
                  onSelectAll={() => selectAll(section)}
                  onToggleSystemFields={() => setHides(!hidesSystemFields)}
                />
              )}
            </View>
            {isEmpty && <EmptyView title={section.emptyText} style={styles.empty} />}
            <View role="list" aria-label={section.title}>
              {rows.slice(first, last).map(({ item, index }, offset) => (
                <View
                  key={index}
                  role="listitem"
                  aria-posinset={first + offset + 1}
                  aria-setsize={rows.length}
                  style={[styles.row, { height: rowHeight, top: (first + offset) * rowHeight }]}
                >
                  {props.renderItem?.({ item, index, section }) ?? (
                    <SectionRow
                      row={item}
                      isSelectable={listSelectable}
                      onPress={() => press(section, index)}
                    />
                  )}
                </View>
              ))}
            </View>
          </View>
        )
      })}
    </ScrollView>
  )
}

/**
 * A sticky header stays within its own section's box, so the next section pushes it away. Rows are
 * positioned absolutely and take up no room, which is why the section needs its computed height.
 */
const styles = StyleSheet.create({
  // No ground of its own: over a 3D scene, browsers take that for one that hides the scene behind.
  list: { flex: 1 },
  header: { position: 'sticky', top: 0, zIndex: 1 },
  row: { position: 'absolute', left: 0, right: 0 },
  empty: { paddingVertical: 8 },
})
