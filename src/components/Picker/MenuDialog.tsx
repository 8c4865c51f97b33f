/*
 * Shows a column of choices over the screen, moved by dragging, arrow buttons or keys behind a
 * fixed band. The resting position lives in the ref `top` and is written straight into the styles
 * of two layers, while the state `current` marks the row in the band. A drag only previews a
 * position computed from `top`; its end goes through `place`, which settles on a whole row. Moving
 * the column chooses nothing by itself: `choose` runs on a tapped row, on Enter, or after a drag
 * with `autoSelect`.
 */
import { type KeyboardEvent, useEffect, useMemo, useRef, useState } from 'react'
import { Image, PanResponder, Pressable, StyleSheet, Text, View } from 'react-native'
import { picture } from '@/assets/picture'
import { Const } from '@/constants/Const'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import type { DeviceRecord } from '@/store/slices/device'
import { color, size, zIndexLevel } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { wantsCalm } from '../glide'
import { listbox } from '../listbox'
import { isDark, look } from '../look'
import { useDevice } from '../useDevice'
import { type DragColumn, heldTop, rowAt, topFor } from './dragColumn'

export interface MenuDialogItem {
  /** The text shown. */
  key: string
  /** What `selectKey` is compared with. */
  selectKey?: string
}

export interface MenuDialogProps<Item extends MenuDialogItem> {
  data?: readonly (Item & { action?: (item: Item) => void })[]
  /** Places an item in the band: the first without a key, the second when none bears it. */
  selectKey?: string
  /** The end of a drag chooses the row in the band. */
  autoSelect?: boolean
  /** The present one by default. */
  device?: DeviceRecord
  /** Also called for the item in the band when the menu opens; its `action` is not. */
  onSelect?: (item: Item) => void
}

const nothing: readonly never[] = []

/**
 * The result may lie past the end: an unknown key gives 1 even in a list of one. `held` brings
 * that back to 0 before a row is placed.
 */
function indexOf(data: readonly MenuDialogItem[], selectKey?: string) {
  if (!selectKey) return 0
  const index = data.findIndex((item) => item.selectKey === selectKey)
  return index < 0 ? 1 : index
}

/** A column of choices that is dragged until one lies in the band in the middle of the screen. */
export function MenuDialog<Item extends MenuDialogItem>(props: MenuDialogProps<Item>) {
  const { data = nothing, selectKey, autoSelect = false, onSelect } = props
  const present = useDevice()
  const device = props.device ?? present
  const rowHeight = scaleSize(80)
  const column: DragColumn = {
    count: data.length,
    rowHeight,
    arrowHeight: Math.max(44, scaleSize(30)),
    bandTop: (device.height - Const.BOTTOM_HEIGHT - rowHeight) / 2,
  }
  // The outer `Math.max` has to come last: for an empty list the inner part gives -1, which
  // becomes 0. `data[0]` is then undefined, and `choose` returns without calling anything.
  const held = (row: number) => Math.max(0, Math.min(row, data.length - 1))
  const [current, setCurrent] = useState(() => held(indexOf(data, selectKey)))
  const layers = useRef<{ ground: View | null; rows: View | null }>({ ground: null, rows: null })
  // Where the column rests between gestures. `drag` leaves it alone because `dy` counts from the
  // start of the gesture; adding it to a moving value would count the distance twice.
  const top = useRef(0)

  // Moves the background and the rows by the same amount without a render. The transition is off
  // while dragging, so that the column follows the finger without lag.
  function moveTo(next: number, glides: boolean) {
    for (const layer of [layers.current.ground, layers.current.rows]) {
      const style = (layer as unknown as HTMLElement | null)?.style
      if (!style) continue
      style.transition = glides && !wantsCalm() ? 'transform 180ms ease-out' : 'none'
      style.transform = `translateY(${next}px)`
    }
  }
  // Every settled move passes here, which keeps `top`, the drawn position and `current` on the
  // same row. With a band at 300, rows of 80 and arrows of 44, row 2 rests at 300 - 160 - 44 = 96.
  function place(row: number, glides = true) {
    top.current = topFor(held(row), column)
    moveTo(top.current, glides)
    setCurrent(held(row))
  }
  function choose(item = data[current]) {
    if (!item) return
    onSelect?.(item)
    item.action?.(item)
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: only another key or another shape of the screen moves the column
  useEffect(() => place(current, false), [device.orientation, device.height, data.length])
  // False until the first run of the effect below. That run places the column without a glide and
  // reports the item; later changes of `selectKey` glide and report nothing.
  const isOpen = useRef(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the same
  useEffect(() => {
    const index = indexOf(data, selectKey)
    place(index, isOpen.current)
    if (!isOpen.current && data[index]) onSelect?.(data[index])
    // Set last, because the placing and the report above both depend on the old value.
    isOpen.current = true
  }, [selectKey])

  // With a band at 300, rows of 80, arrows of 44 and four rows, the first row rests at 256. A `dy`
  // of -100 gives 156, and (300 - 156 - 44) / 80 = 1.25 highlights row 1.
  function drag(dy: number) {
    const next = heldTop(top.current + dy, column)
    moveTo(next, false)
    setCurrent(held(rowAt(next, column)))
  }
  // Works the row out from `dy` again and passes its item on explicitly, since `current` in this
  // closure may still be the row of an earlier render.
  function endDrag(dy: number) {
    const row = held(rowAt(heldTop(top.current + dy, column), column))
    place(row)
    if (autoSelect) choose(data[row])
  }
  // The pan responder is created once and would otherwise keep the functions of the first render,
  // with their old `data` and `column`. It calls through this ref, which each render refills.
  const latest = useRef({ drag, endDrag })
  latest.current = { drag, endDrag }
  const { panHandlers } = useMemo(
    () =>
      PanResponder.create({
        onStartShouldSetPanResponder: () => true,
        // A press on a row begins with that row's Pressable; from one unit of movement the overlay
        // asks for the gesture, so a drag can start on a row.
        onMoveShouldSetPanResponder: (_, { dy }) => Math.abs(dy) >= 1,
        onPanResponderMove: (_, { dy }) => latest.current.drag(dy),
        onPanResponderRelease: (_, { dy }) => latest.current.endDrag(dy),
        // A gesture taken over by another responder settles like a released one, or the column
        // could stay between two rows.
        onPanResponderTerminate: (_, { dy }) => latest.current.endDrag(dy),
      }),
    [],
  )

  // The arrow keys stop at the first and last row because `place` holds the index. Other keys
  // return early and keep their usual effect, such as Tab leaving the column.
  function answerKey(event: KeyboardEvent) {
    if (event.key === 'ArrowUp') place(current - 1)
    else if (event.key === 'ArrowDown') place(current + 1)
    else if (event.key === 'Enter') choose()
    else return
    event.preventDefault()
    event.stopPropagation()
  }

  // One arrow button above and one below the rows, as `topFor` assumes for the upper one. The
  // background has no content and needs this height to reach as far as the rows.
  const height = data.length * rowHeight + 2 * column.arrowHeight
  const arrow = (name: string, step: number) => (
    <Pressable
      tabIndex={-1}
      aria-hidden
      onPress={() => place(current + step)}
      style={[styles.arrow, { height: column.arrowHeight }]}
    >
      <Image source={picture(isDark ? `${name} white` : name)} style={styles.arrowIcon} />
    </Pressable>
  )
  return (
    <View style={[styles.overlay, { width: device.width, height: device.height }]} {...panHandlers}>
      <View
        role={listbox}
        tabIndex={0}
        aria-label={words().Application.CHOOSE}
        aria-activedescendant={data[current] && `menu-dialog-${current}`}
        onKeyDown={answerKey}
        style={[styles.column, { width: letters(scaleSize(360)) }]}
      >
        <View
          ref={(view) => {
            layers.current.ground = view
          }}
          style={[styles.layer, styles.ground, { height }]}
        />
        <View style={[styles.band, { top: column.bandTop, height: rowHeight }]} />
        <View
          ref={(view) => {
            layers.current.rows = view
          }}
          style={[styles.layer, { height }]}
        >
          {arrow('chevron-up', -1)}
          {data.map((item, index) => (
            <Pressable
              key={index}
              id={`menu-dialog-${index}`}
              role="option"
              aria-selected={index === current}
              tabIndex={-1}
              onPress={() => choose(item)}
              style={[styles.row, { height: rowHeight }]}
            >
              <Text
                numberOfLines={2}
                style={[
                  styles.text,
                  { fontSize: index === current ? size.fontSize.fontSizeXl : size.fontSize.fontSizeLg },
                  index === current && styles.onBand,
                ]}
              >
                {item.key}
              </Text>
            </Pressable>
          ))}
          {arrow('chevron-down', 1)}
        </View>
      </View>
    </View>
  )
}

/**
 * Both layers start at `top: 0`, so the translation equals the top that `topFor` computes.
 * `touchAction: 'none'` keeps the browser from taking a drag as scrolling.
 */
const styles = StyleSheet.create({
  overlay: {
    position: 'absolute',
    top: 0,
    left: 0,
    zIndex: zIndexLevel.TWO,
    alignItems: 'center',
    overflow: 'hidden',
    touchAction: 'none',
    userSelect: 'none',
  },
  column: { height: '100%', minWidth: 220, outlineOffset: -3 },
  layer: { position: 'absolute', top: 0, left: 0, right: 0, minHeight: 140, willChange: 'transform' },
  ground: {
    borderRadius: 12,
    backgroundColor: isDark ? 'rgba(45, 45, 47, 0.9)' : 'rgba(255, 255, 255, 0.9)',
  },
  band: { position: 'absolute', left: 0, right: 0, backgroundColor: color.accent },
  arrow: { alignItems: 'center', justifyContent: 'center' },
  arrowIcon: { width: 28, height: 28 },
  row: { minWidth: 100, paddingHorizontal: 8, alignItems: 'center', justifyContent: 'center' },
  text: { color: look.ink, textAlign: 'center' },
  onBand: { color: color.white, fontWeight: '600' },
})
