import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react'
import { Pressable, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native'
import { letters } from '@/platform/letters'
import { color, size } from '@/styles'
import { cloneObj } from '@/utils/dataUtil'
import { scaleSize } from '@/utils/screen'
import { CheckBox } from '../CheckBox'
import { RowList } from '../List/RowList'
import { isDark, look } from '../look'
import { DragHandle } from './DragHandle'
import { isTicked, type TickedGroup, withTick } from './ticked'

export interface LinkageChild {
  title: string
  parentTitle?: string
  /** With several choices: the group that a tick is kept in, and what is kept. */
  datasourceName?: string
  index?: number
  /** Shown in blue. */
  hasSelect?: boolean
  /** Whether it is ticked; the list writes it. */
  isSelect?: boolean
}

export interface LinkageParent<Child extends LinkageChild> {
  title: string
  data?: readonly Child[]
}

export interface LinkageListHandle {
  /** The ticked children by datasource. */
  getSelectData(): TickedGroup[]
  /** Selects without a call back. A negative index leaves its column as it is. */
  select(place: { leftIndex: number; rightIndex: number }): void
}

export interface LinkageListProps<Child extends LinkageChild, Parent extends LinkageParent<Child>> {
  ref?: Ref<LinkageListHandle>
  data: readonly Parent[]
  /** Above the left and the right column. */
  titles: readonly [string, string]
  /** Every child has a box to tick, and `onRightPress` is silent. */
  isMultiple?: boolean
  /** Told of all that is ticked, whenever that changes. */
  onTick?: (ticked: readonly TickedGroup[]) => void
  /** The line between the columns can be dragged. */
  adjustmentWidth?: boolean
  /** In place of selecting the parent. */
  onLeftPress?: (row: { item: Parent; index: number }) => void
  /** `parent` is empty when no parent bears the child's `parentTitle`. */
  onRightPress?: (row: { parent: Parent | Record<string, never>; item: Child; index: number }) => void
  styles?: { list?: StyleProp<ViewStyle>; left?: StyleProp<ViewStyle>; right?: StyleProp<ViewStyle> }
}

/** Two columns: the right one lists what belongs to the row chosen in the left one. */
export function LinkageList<Child extends LinkageChild, Parent extends LinkageParent<Child>>(
  props: LinkageListProps<Child, Parent>,
) {
  const { data, titles, isMultiple = false, onLeftPress, onRightPress } = props
  const [selected, setSelected] = useState(0)
  const [rightSelected, setRightSelected] = useState(0)
  const [ticked, setTicked] = useState<readonly TickedGroup[]>([])
  const left = useRef<View>(null)
  const narrowest = Math.max(130, scaleSize(240))
  const rowHeight = letters(Math.max(46, scaleSize(60)))

  useImperativeHandle(props.ref, () => ({
    getSelectData: () => cloneObj([...ticked]),
    select({ leftIndex, rightIndex }) {
      if (leftIndex >= 0) setSelected(leftIndex)
      if (rightIndex >= 0) setRightSelected(rightIndex)
    },
  }))

  function pressChild(item: Child, index: number) {
    setRightSelected(index)
    const parent = data.findLast(({ title }) => title === item.parentTitle)
    onRightPress?.({ parent: parent ?? {}, item, index })
  }
  function tick(item: Child, flag: boolean) {
    item.isSelect = flag
    const next = withTick(ticked, item.datasourceName ?? '', item.index ?? 0, flag)
    setTicked(next)
    props.onTick?.(next)
  }
  /** The width goes straight to the column: the lists needn't be drawn again for it. The columns keep their least widths. */
  function widen(distance: number) {
    const column = left.current as unknown as HTMLElement
    const before = column.offsetWidth
    column.style.width = `${before + distance}px`
    return column.offsetWidth - before
  }

  const heading = (title: string) => (
    <View style={[styles.heading, { minHeight: Math.max(46, scaleSize(90)) }]}>
      <Text
        role="heading"
        numberOfLines={2}
        style={[styles.headingText, { fontSize: size.fontSize.fontSizeMd }]}
      >
        {title}
      </Text>
    </View>
  )
  return (
    <View style={[styles.list, props.styles?.list]}>
      <View ref={left} style={[styles.left, { width: narrowest, minWidth: narrowest }, props.styles?.left]}>
        {heading(titles[0])}
        <RowList
          data={data}
          rowHeight={rowHeight}
          aria-label={titles[0]}
          renderRow={(item, index) => (
            <LinkageRow
              title={item.title}
              isCurrent={index === selected}
              withTag
              onPress={() => (onLeftPress ? onLeftPress({ item, index }) : setSelected(index))}
            />
          )}
        />
      </View>
      {props.adjustmentWidth && <DragHandle onDrag={widen} />}
      <View style={[styles.right, { minWidth: narrowest }, props.styles?.right]}>
        {heading(titles[1])}
        <RowList
          data={data[selected]?.data ?? []}
          rowHeight={rowHeight}
          aria-label={titles[1]}
          renderRow={(item, index) =>
            isMultiple ? (
              <View style={styles.row}>
                <CheckBox
                  aria-label={item.title}
                  checked={isTicked(ticked, item.datasourceName ?? '', item.index ?? 0)}
                  onChange={(flag) => tick(item, flag)}
                >
                  <RowTitle isBlue={item.hasSelect}>{item.title}</RowTitle>
                </CheckBox>
              </View>
            ) : (
              <LinkageRow
                title={item.title}
                isCurrent={index === rightSelected}
                onPress={() => pressChild(item, index)}
              />
            )
          }
        />
      </View>
    </View>
  )
}

interface LinkageRowProps {
  title: string
  isCurrent: boolean
  /** A coloured edge marks the current row. */
  withTag?: boolean
  onPress: () => void
}

function LinkageRow({ title, isCurrent, withTag, onPress }: LinkageRowProps) {
  return (
    <Pressable
      role="button"
      aria-current={isCurrent}
      onPress={onPress}
      style={({ pressed }) => [styles.row, (isCurrent || pressed) && styles.current]}
    >
      {withTag && isCurrent && <View style={styles.tag} />}
      <RowTitle>{title}</RowTitle>
    </Pressable>
  )
}

const RowTitle = ({ isBlue, children }: { isBlue?: boolean; children: ReactNode }) => (
  <Text
    numberOfLines={2}
    style={[styles.title, { fontSize: size.fontSize.fontSizeSm }, isBlue && styles.blue]}
  >
    {children}
  </Text>
)

const styles = StyleSheet.create({
  list: { flex: 1, flexDirection: 'row', backgroundColor: look.surface },
  left: { height: '100%', flexShrink: 1 },
  right: { flex: 1, height: '100%', borderLeftWidth: 1, borderLeftColor: look.line },
  heading: {
    paddingHorizontal: 8,
    alignItems: 'center',
    justifyContent: 'center',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
  },
  headingText: { color: look.ink, fontWeight: '600', textAlign: 'center' },
  row: {
    height: '100%',
    paddingLeft: 16,
    paddingRight: 8,
    gap: 8,
    flexDirection: 'row',
    alignItems: 'center',
  },
  current: { backgroundColor: isDark ? look.held : color.infoBg },
  tag: {
    position: 'absolute',
    left: 0,
    top: 0,
    bottom: 0,
    width: 6,
    backgroundColor: color.accent,
  },
  title: { flex: 1, color: look.ink, textAlign: 'left' },
  blue: { color: isDark ? color.blue1 : color.accent },
})
