/*
 * Opens a list of actions in a modal, either pinned to the bottom edge or in a floating box.
 * Opening through the handle decides the position once and keeps it in `opened`; that state alone
 * says whether anything is drawn. The back key, a tap beside the menu, the cancel row, a chosen
 * item and a changed device all end in `close`, which clears the state and then tells the owner.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { Modal, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { words } from '@/language'
import type { DeviceRecord } from '@/store/slices/device'
import { color, size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { scaleSize } from '@/utils/screen'
import { arrowKeys } from '../arrowKeys'
import { covered } from '../covered'
import { wantsCalm } from '../glide'
import { look } from '../look'
import { useBackKey } from '../useBackKey'
import { useDevice } from '../useDevice'
import { type MenuPlace, type MenuPoint, menuPlace } from './menuPlace'
import { sheet } from './sheet'

export interface PopMenuItem {
  title: string
  action?: () => void
}

export interface PopMenuHandle {
  /** Opens the menu at the place of the touch that asked for it; without one, in the middle. */
  setVisible(visible: boolean, point?: MenuPoint): void
}

export interface PopMenuProps {
  ref?: Ref<PopMenuHandle>
  data?: readonly PopMenuItem[]
  /** In place of `data`; asked whenever the menu opens and draws. */
  getData?: () => readonly PopMenuItem[]
  title?: string
  hasCancel?: boolean
  /** A phone that is held upright shows the menu at its bottom edge. */
  fixOnPhone?: boolean
  /** The present one by default. When it changes, the menu closes. */
  device?: DeviceRecord
  /** Told whenever the menu has gone, whether something was chosen or not. */
  onClose?: () => void
}

const nothing: readonly PopMenuItem[] = []

/** A list of actions. */
export function PopMenu(props: PopMenuProps) {
  const { title, hasCancel = true, fixOnPhone = true } = props
  // Asked once at opening to count the rows and again at each draw. The place rests on the first
  // count, so a list that grows while the menu is open doesn't move the box.
  const items = () => props.getData?.() ?? props.data ?? nothing
  const present = useDevice()
  const { orientation, width, height } = props.device ?? present
  // Undefined means closed. An object without `place` means open at the bottom edge.
  const [opened, setOpened] = useState<{ place?: MenuPlace; isDim: boolean }>()
  const isTouchedBeside = useRef(false)
  const rowHeight = Math.max(46, scaleSize(80))
  // Doesn't look whether the menu is open, so `setVisible(false)` on a closed one calls `onClose`
  // as well. The effect below uses it as its cleanup, which runs when the measures change and when
  // the menu unmounts.
  const close = () => {
    setOpened(undefined)
    props.onClose?.()
  }
  useBackKey(opened !== undefined, close)

  useImperativeHandle(props.ref, () => ({
    setVisible(visible, point) {
      if (!visible) return close()
      // The tap that closed the menu last time left this true. Unless it is reset, the click of
      // the finger that opens the menu now would close it at once.
      isTouchedBeside.current = false
      const isPinned = fixOnPhone && !GLOBAL.isPad && orientation.startsWith('PORTRAIT')
      if (isPinned) return setOpened({ isDim: true })
      // The height has to be known before anything is drawn, so it is reckoned from the rows:
      // three items with a title and a cancel row make 5, which at the least row height of 46 is
      // 230.
      const rows = items().length + (title ? 1 : 0) + (hasCancel ? 1 : 0)
      const measures = {
        screen: { width, height },
        width: Math.max(220, scaleSize(300)),
        height: rowHeight * rows,
        gap: scaleSize(20),
      }
      // Without a point `menuPlace` centres the box, and only then is the rest dimmed; beside a
      // finger it stays clear.
      setOpened({ place: menuPlace(measures, point), isDim: !point })
    },
  }))

  // biome-ignore lint/correctness/useExhaustiveDependencies: a turned device has the menu in the wrong place
  useEffect(() => close, [orientation, width, height])

  if (!opened) return null
  const { place, isDim } = opened
  // The outer box gets the position and the width, the list inside it gets the margins. As the box
  // is `box-none`, a tap in the margin near the finger goes through to the backdrop.
  const { left, top, width: boxWidth, ...margins } = place ?? {}
  // Ends the box at the bottom of the screen: with a height of 600 and a top of 100 it gets at
  // most 500, and a longer list scrolls.
  const box = place ? { left, top, width: boxWidth, maxHeight: height - place.top } : [sheet, styles.atBottom]
  const row = (name: string, action: () => void, key?: number) => (
    <Pressable
      key={key}
      role="menuitem"
      onPress={action}
      style={({ pressed }) => [styles.row, { minHeight: rowHeight }, pressed && styles.held]}
    >
      <Text numberOfLines={2} style={[styles.name, { fontSize: size.fontSize.fontSizeLg }]}>
        {name}
      </Text>
    </Pressable>
  )
  return (
    <Modal
      transparent
      visible
      aria-label={title || words().Application.MENU}
      animationType={wantsCalm() ? 'none' : 'fade'}
      onRequestClose={close}
    >
      <Pressable
        tabIndex={-1}
        aria-hidden
        // The finger that opened the menu ends here, too, and browsers make a click of that.
        onPointerDown={() => {
          isTouchedBeside.current = true
        }}
        onPress={() => isTouchedBeside.current && close()}
        style={[styles.rest, isDim && styles.dim]}
      />
      <View style={[styles.box, box]}>
        <ScrollView
          role="menu"
          aria-label={title}
          onKeyDown={(event) => arrowKeys(event, '[role="menuitem"]')}
          style={[styles.list, place && styles.floating, margins]}
        >
          {Boolean(title) && (
            <View style={[styles.title, { minHeight: rowHeight }]}>
              <Text style={[styles.question, { fontSize: size.fontSize.fontSizeSm }]}>{title}</Text>
            </View>
          )}
          {items().map((item, index) =>
            row(
              item.title,
              () => {
                // The action runs before `onClose` is called. An item without an action just
                // closes the menu.
                item.action?.()
                close()
              },
              index,
            ),
          )}
          {hasCancel && row(words().Prompt.CANCEL, close)}
        </ScrollView>
      </View>
    </Modal>
  )
}

const styles = StyleSheet.create({
  rest: { flex: 1 },
  dim: { backgroundColor: color.modalBgColor ?? 'rgba(0, 0, 0, 0.5)' },
  box: { position: 'absolute', pointerEvents: 'box-none' },
  atBottom: {
    left: 0,
    right: 0,
    bottom: 0,
    maxHeight: '100%',
    paddingBottom: covered.bottom,
  },
  list: { flexGrow: 0, backgroundColor: look.surface },
  floating: { borderRadius: 8, boxShadow: '0 4px 20px rgba(0, 0, 0, 0.35)' },
  title: { paddingVertical: 8, paddingHorizontal: 16, alignItems: 'center', justifyContent: 'center' },
  question: { maxWidth: '100%', color: look.quiet, textAlign: 'center' },
  row: {
    paddingHorizontal: 16,
    alignItems: 'center',
    justifyContent: 'center',
    borderTopWidth: 1,
    borderTopColor: look.line,
    outlineOffset: -3,
  },
  held: { backgroundColor: look.held },
  name: { color: look.ink, textAlign: 'center' },
})
