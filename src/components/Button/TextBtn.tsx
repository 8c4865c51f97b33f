/*
 * Draws a bare text as a button with a touch area at least 44 high. Being not ready changes only
 * the ink and what screen readers hear; the press still reaches `btnClick`, so the owner has to
 * check readiness there itself.
 */
import { Pressable, type StyleProp, StyleSheet, Text, type TextStyle, type ViewStyle } from 'react-native'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { color } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { look } from '../look'

export interface TextBtnProps {
  btnText?: string
  btnClick?: () => void
  /** False while something is still missing: it is pale then, and screen readers say so. It answers, to say what. */
  isReady?: boolean
  /**
   * A least width: a longer text can widen the button. Without it, `scaleSize(120)` is used.
   */
  width?: number
  /**
   * Below 44 it has no effect, since `minHeight` wins.
   */
  height?: number
  containerStyle?: StyleProp<ViewStyle>
  textStyle?: StyleProp<TextStyle>
}

/** A text that can be pressed. */
export function TextBtn({
  btnText = words().Workspace_Tools.BUTTON,
  btnClick,
  isReady = true,
  width,
  height,
  ...props
}: TextBtnProps) {
  // `|| undefined` leaves the attribute out while the button is ready. `btnClick` gets no press
  // event, so handlers with optional parameters can be passed directly.
  return (
    <Pressable
      role="button"
      aria-label={btnText}
      aria-disabled={!isReady || undefined}
      onPress={() => btnClick?.()}
      style={({ pressed }) => [
        styles.button,
        { minWidth: width ?? scaleSize(120), height },
        props.containerStyle,
        pressed && styles.held,
      ]}
    >
      <Text style={[styles.text, !isReady && styles.notYet, props.textStyle]}>{btnText}</Text>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: { minHeight: 44, paddingHorizontal: 8, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.8 },
  text: { fontSize: letters(17), color: color.accent, fontWeight: '600', textAlign: 'center' },
  notYet: { color: look.hint },
})
