/*
 * Frames the wheels of a picker with a row of two buttons above them and turns Escape into a
 * cancel. It knows nothing of the choice: the caller's `confirm` has to collect it from the wheels
 * passed as `children`.
 */
import type { KeyboardEvent, ReactNode } from 'react'
import { Pressable, StyleSheet, Text, View } from 'react-native'
import { Height } from '@/constants/Height'
import { getLanguage } from '@/language'
import { letters } from '@/platform/letters'
import { color, size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { look } from '../look'

export interface PickerFrameProps {
  /**
   * Zero or nothing sets no height here, leaving it to the layout.
   */
  viewableItems?: number
  /** Of the buttons; the current one by default. */
  language?: string
  confirmTitle?: string
  cancelTitle?: string
  confirm: () => void
  cancel?: () => void
  children: ReactNode
}

/** Cancel and confirm above the wheels of a picker. */
export function PickerFrame({ viewableItems = 0, confirm, cancel, children, ...props }: PickerFrameProps) {
  // A title given in the props wins over these words, which serve as defaults one by one.
  const { CANCEL, CONFIRM } = getLanguage(props.language ?? GLOBAL.language).Analyst_Labels
  const row = letters(Height.TABLE_ROW_HEIGHT_1)
  const titleStyle = [styles.title, { fontSize: size.fontSize.fontSizeLg }]

  // Key presses bubble up from the focused wheel or button, so Escape works anywhere inside the
  // frame. Other keys pass untouched.
  function answerKey(event: KeyboardEvent) {
    if (event.key !== 'Escape') return
    event.preventDefault()
    cancel?.()
  }
  // The extra row is that of the buttons: five viewable items make the frame six rows high.
  return (
    <View
      onKeyDown={answerKey}
      style={[styles.frame, viewableItems > 0 && { height: (viewableItems + 1) * row }]}
    >
      <View style={[styles.buttons, { height: row }]}>
        <Pressable role="button" onPress={() => cancel?.()} style={styles.button}>
          <Text style={titleStyle}>{props.cancelTitle ?? CANCEL}</Text>
        </Pressable>
        <Pressable role="button" onPress={confirm} style={[styles.button, styles.atEnd]}>
          <Text style={titleStyle}>{props.confirmTitle ?? CONFIRM}</Text>
        </Pressable>
      </View>
      <View style={styles.wheels}>{children}</View>
    </View>
  )
}

const styles = StyleSheet.create({
  frame: { width: '100%', backgroundColor: look.surface },
  buttons: { flexDirection: 'row', borderBottomWidth: 1, borderBottomColor: look.line },
  button: { flex: 1, paddingHorizontal: 28, alignItems: 'flex-start', justifyContent: 'center' },
  atEnd: { alignItems: 'flex-end' },
  title: { color: color.accent, fontWeight: '600' },
  wheels: { flex: 1, flexDirection: 'row', justifyContent: 'center' },
})
