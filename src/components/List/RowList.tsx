/*
 * Draws a long list by mounting only a window of its rows inside a content box that has the full
 * height of all of them. Scrolling sets `top`, the first row in sight rounded down to a stride;
 * the slice and its absolute offset both follow from it. That works because every row has the same
 * height, so a position is a plain multiplication. Arrow keys move the focus between mounted rows.
 */
import {
  type KeyboardEvent,
  memo,
  type ReactNode,
  type Ref,
  useImperativeHandle,
  useRef,
  useState,
} from 'react'
import { ScrollView, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { screen } from '@/utils/screen'
import { wantsCalm } from '../glide'

export interface RowListHandle {
  /** Brings a row to the middle. */
  scrollToIndex(index: number, animated?: boolean): void
}

export interface RowListProps<Item> {
  ref?: Ref<RowListHandle>
  data: readonly Item[]
  /** The same for every row, in layout units. */
  rowHeight: number
  renderRow: (item: Item, index: number) => ReactNode
  style?: StyleProp<ViewStyle>
  'aria-label'?: string
}

/** A list of any length: only what is in sight and a little around it is drawn. */
export function RowList<Item>({ data, rowHeight, renderRow, ...props }: RowListProps<Item>) {
  const list = useRef<ScrollView>(null)
  // The screen's height stands in until the first layout reports the list's own.
  const [height, setHeight] = useState(() => screen.getScreenHeight())
  const page = Math.ceil(height / rowHeight)
  /** Pages are drawn by halves, so that most steps of a movement draw nothing. */
  const stride = Math.max(1, Math.ceil(page / 2))
  // A multiple of `stride`, so scrolling within one stride sets the same value again.
  const [top, setTop] = useState(0)
  // One page above `top` is kept. With 800 units of height and rows of 50, a page is 16 and a
  // stride 8; a `top` of 40 draws rows 24 to 79. The inner minimum matters when `data` shrinks
  // before the next scroll event: the window then still reaches the last rows. Empty data gives 0.
  const first = Math.max(0, Math.min(top, Math.floor((data.length - 1) / stride) * stride) - page)
  const rows = data.slice(first, top + stride + 2 * page)

  useImperativeHandle(
    props.ref,
    () => ({
      // Row 10 of height 50 in a view of 800 gives 525 - 400 = 125. The first rows give a negative
      // offset, which means the very top.
      scrollToIndex: (index, animated = true) =>
        list.current?.scrollTo({
          y: (index + 0.5) * rowHeight - height / 2,
          animated: animated && !wantsCalm(),
        }),
    }),
    [rowHeight, height],
  )
  return (
    <ScrollView
      ref={list}
      role="list"
      aria-label={props['aria-label']}
      style={props.style}
      contentContainerStyle={{ height: data.length * rowHeight }}
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={1}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      onScroll={({ nativeEvent }) =>
        setTop(Math.floor(nativeEvent.contentOffset.y / rowHeight / stride) * stride)
      }
    >
      <View onKeyDown={stepThroughRows} style={[styles.rows, { top: first * rowHeight }]}>
        {rows.map((item, place) => (
          <Slot
            key={first + place}
            item={item}
            index={first + place}
            count={data.length}
            height={rowHeight}
            renderRow={renderRow as (item: unknown, index: number) => ReactNode}
          />
        ))}
      </View>
    </ScrollView>
  )
}

interface SlotProps {
  item: unknown
  index: number
  count: number
  height: number
  renderRow: (item: unknown, index: number) => ReactNode
}

/**
 * Being memoized, a row is drawn again only when a prop changes, so callers should keep
 * `renderRow` the same function between renders.
 */
const Slot = memo(({ item, index, count, height, renderRow }: SlotProps) => (
  <View role="listitem" aria-posinset={index + 1} aria-setsize={count} style={{ height }}>
    {renderRow(item, index)}
  </View>
))

/** Up and Down lead from a control of one row to that of the next. */
function stepThroughRows(event: KeyboardEvent) {
  const row = document.activeElement?.closest('[role="listitem"]')
  // Any other key ends up with the previous row here, which is why the key is tested before
  // anything happens.
  const next = event.key === 'ArrowDown' ? row?.nextElementSibling : row?.previousElementSibling
  const control = next?.querySelector<HTMLElement>('[tabindex="0"], button, input')
  if (!control || !/^Arrow(Up|Down)$/.test(event.key)) return
  event.preventDefault()
  control.focus()
}

const styles = StyleSheet.create({ rows: { position: 'absolute', left: 0, right: 0 } })
