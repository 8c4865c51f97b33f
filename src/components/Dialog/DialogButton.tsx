/*
 * Draws a pressable title that shows by its look whether it is held, disabled or still running.
 * The caller owns these last two states and passes them in; only the pressed state comes from
 * Pressable.
 */
import {
  ActivityIndicator,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  type ViewStyle,
} from 'react-native'
import { color } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { look } from '../look'

export interface DialogButtonProps {
  title: string
  /**
   * Blocks presses and changes the title's colour. A running action doesn't block them by itself,
   * so a caller that wants this must set both.
   */
  disabled?: boolean
  /** Shows that its action hasn't ended. */
  isRunning?: boolean
  /**
   * Applies only while the button is pressed.
   */
  activeOpacity?: number
  onPress: () => void
  /**
   * Comes last in the list, so it also overrides the least height and the pressed look.
   */
  style?: StyleProp<ViewStyle>
  /**
   * The colours for held and disabled still go before a colour given here.
   */
  titleStyle?: StyleProp<TextStyle>
}

export function DialogButton({ activeOpacity = 0.8, disabled = false, ...props }: DialogButtonProps) {
  return (
    <Pressable
      role="button"
      disabled={disabled}
      aria-busy={props.isRunning}
      onPress={props.onPress}
      style={({ pressed }) => [
        styles.button,
        { minHeight: Math.max(52, scaleSize(80)) },
        pressed && { opacity: activeOpacity, backgroundColor: look.held },
        props.style,
      ]}
    >
      {({ pressed }) => (
        <>
          {props.isRunning && <ActivityIndicator aria-hidden size="small" color={color.accent} />}
          <Text style={[styles.title, props.titleStyle, pressed && styles.held, disabled && styles.disabled]}>
            {props.title}
          </Text>
        </>
      )}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: {
    flex: 1,
    paddingHorizontal: 8,
    paddingVertical: 6,
    gap: 8,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { flexShrink: 1, color: look.ink, textAlign: 'center' },
  held: { color: color.accent },
  disabled: { color: color.bgG },
})
