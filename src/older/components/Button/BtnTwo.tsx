/*
 * Draws a button made of one line of text on a coloured ground, with defaults for its wording and
 * measures.
 */
import { Pressable, type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native'
import { words } from '@/language'
import { color } from '@/styles'

export interface BtnTwoProps {
  /**
   * The default is looked up on each render that lacks a text, not once when the module loads.
   */
  text?: string
  /**
   * A least width, not a fixed one: a longer text can widen the button beyond it.
   */
  width?: number
  /** Of the corners. */
  radius?: number
  /** Of the letters. */
  size?: number
  btnClick?: () => void
  /**
   * Comes after width and radius, so it can override both; an opacity in it gives way while the
   * button is held.
   */
  style?: StyleProp<ViewStyle>
}

/** A text on a rounded blue ground. */
export function BtnTwo({
  text = words().Workspace_Tools.DEFAULT_BUTTON,
  width = 70,
  radius = 20,
  size = 17,
  btnClick,
  style,
}: BtnTwoProps) {
  return (
    <Pressable
      role="button"
      aria-label={text}
      onPress={() => btnClick?.()}
      style={({ pressed }) => [
        styles.button,
        { minWidth: width, borderRadius: radius },
        style,
        pressed && styles.held,
      ]}
    >
      <Text numberOfLines={1} style={[styles.text, { fontSize: size }]}>
        {text}
      </Text>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: {
    minHeight: 44,
    paddingHorizontal: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: color.accent,
  },
  held: { opacity: 0.8 },
  text: { color: color.white, fontWeight: '600' },
})
