import {
  type KeyboardEvent,
  type Ref,
  useId,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import {
  type ImageSourcePropType,
  ScrollView,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { color } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { wantsCalm } from '../glide'
import { listbox } from '../listbox'
import { look } from '../look'
import { FingerMenuItem } from './FingerMenuItem'

export interface WheelItem {
  /** The text shown, unless there is a title. */
  key: string
  title?: string
  icon?: ImageSourcePropType
  /** Shown on the band in place of the icon. */
  highLightIcon?: ImageSourcePropType
}

export interface FingerMenuHandle<Item> {
  /** What lies under the band, and its place in `data`. */
  getCurrentData(): { data: Item | undefined; index: number }
  /** Turns to a place in `data`. A wheel that has never turned stays. */
  _scrollToIndex(index?: number): void
}

export interface FingerMenuProps<Item extends WheelItem> {
  ref?: Ref<FingerMenuHandle<Item>>
  data?: readonly Item[]
  /** The key of the first choice; the first item when none bears it. */
  initialKey?: string
  /** Rows in sight. */
  viewableItems?: number
  /** In design units. */
  rowHeight?: number
  /** A row was tapped. */
  onSelect?: (item: Item) => void
  /** Another row came under the band. */
  onScroll?: (item: Item) => void
  /** The finger let go after a drag. */
  onDragEnd?: () => void
  /** The wheel came to rest after it was turned by hand. */
  onScrollEnd?: () => void
  style?: StyleProp<ViewStyle>
  'aria-label'?: string
}

/** Rows drawn above and below the band: a fling passes fewer within a frame. */
const AROUND = 20
/** Without a new scroll event for so long, in ms, the wheel rests. */
const REST = 120

const nothing: readonly never[] = []

/** A wheel: the row under its band is the choice. */
export function FingerMenu<Item extends WheelItem>(props: FingerMenuProps<Item>) {
  const { data = nothing, initialKey = '', viewableItems = 5, onScroll } = props
  const rowHeight = letters(scaleSize(props.rowHeight ?? 80))
  const above = Math.floor(viewableItems / 2) * rowHeight
  const id = useId()
  const list = useRef<ScrollView>(null)
  const keys = data.map((item) => item.key).join('\n')
  const initial = Math.max(0, initialKey === '' ? 0 : data.findIndex((item) => item.key === initialKey))
  const current = useRef(initial)
  const [shown, setShown] = useState(initial)
  const turning = useRef({ hasTurned: false, byHand: false, isHeld: false })
  const rest = useRef<ReturnType<typeof setTimeout>>(undefined)
  /** The tapped row, until the wheel has turned there: rows that pass on the way aren't chosen. */
  const goal = useRef<number>(undefined)

  const turnTo = (index: number, animated = true) =>
    list.current?.scrollTo({ y: index * rowHeight, animated: animated && !wantsCalm() })

  // biome-ignore lint/correctness/useExhaustiveDependencies: other items start anew, the same ones stay where they are
  useLayoutEffect(() => {
    current.current = initial
    setShown(initial)
    turnTo(initial, false)
    return () => clearTimeout(rest.current)
  }, [keys])
  // biome-ignore lint/correctness/useExhaustiveDependencies: on a turned device the rows have another height
  useLayoutEffect(() => turnTo(current.current, false), [rowHeight])

  useImperativeHandle(props.ref, () => ({
    getCurrentData: () => ({ data: data[current.current], index: current.current }),
    _scrollToIndex(index = 0) {
      if (turning.current.hasTurned && index !== current.current) turnTo(index)
    },
  }))

  function follow(offset: number) {
    turning.current.hasTurned = true
    clearTimeout(rest.current)
    rest.current = setTimeout(endTurn, REST)
    const index = Math.round(offset / rowHeight)
    if (!data[index]) return
    setShown(index)
    if (index === goal.current) goal.current = undefined
    if (index === current.current || goal.current !== undefined) return
    current.current = index
    onScroll?.(data[index])
  }
  function endTurn() {
    if (!turning.current.byHand || turning.current.isHeld) return
    turning.current.byHand = false
    props.onScrollEnd?.()
  }
  function letGo() {
    if (!turning.current.isHeld) return
    turning.current.isHeld = false
    props.onDragEnd?.()
  }
  function choose(index: number) {
    const item = data[index]
    if (!item?.key) return
    current.current = index
    goal.current = index === shown ? undefined : index
    turnTo(index)
    props.onSelect?.(item)
  }
  function answerKey(event: KeyboardEvent) {
    const steps: Record<string, number> = {
      ArrowDown: 1,
      ArrowUp: -1,
      PageDown: viewableItems,
      PageUp: -viewableItems,
      Home: -data.length,
      End: data.length,
    }
    if (event.key === 'Enter') choose(current.current)
    else if (!steps[event.key]) return
    else {
      goal.current = undefined
      turning.current.byHand = true
      turnTo(Math.max(0, Math.min(current.current + steps[event.key], data.length - 1)))
    }
    event.preventDefault()
  }

  const first = Math.max(0, shown - AROUND)
  return (
    <View style={[styles.wheel, props.style]}>
      <View style={[styles.band, { top: above, height: rowHeight }]} />
      <ScrollView
        ref={list}
        role={listbox}
        tabIndex={0}
        aria-label={props['aria-label'] ?? words().Application.CHOOSE}
        aria-activedescendant={data[shown] && `${id}-${shown}`}
        showsVerticalScrollIndicator={false}
        scrollEventThrottle={1}
        onScroll={({ nativeEvent }) => follow(nativeEvent.contentOffset.y)}
        onKeyDown={answerKey}
        onWheel={() => {
          goal.current = undefined
          turning.current.byHand = true
        }}
        onTouchMove={() => {
          goal.current = undefined
          turning.current.byHand = true
          turning.current.isHeld = true
        }}
        onTouchEnd={letGo}
        onTouchCancel={letGo}
        style={[styles.list, { height: viewableItems * rowHeight }]}
        contentContainerStyle={{ height: data.length * rowHeight + 2 * above }}
      >
        <View style={[styles.rows, { top: above + first * rowHeight }]}>
          {data.slice(first, shown + AROUND + 1).map((item, place) => (
            <FingerMenuItem
              key={first + place}
              id={`${id}-${first + place}`}
              data={item}
              index={first + place}
              highLight={first + place === shown}
              rowHeight={rowHeight}
              onPress={({ index }) => choose(index)}
            />
          ))}
        </View>
      </ScrollView>
    </View>
  )
}

const styles = StyleSheet.create({
  wheel: { width: '100%', backgroundColor: look.surface },
  band: { position: 'absolute', left: 0, right: 0, backgroundColor: color.accent },
  list: { flexGrow: 0, overscrollBehavior: 'contain', outlineOffset: -3 },
  rows: { position: 'absolute', left: 0, right: 0 },
})
