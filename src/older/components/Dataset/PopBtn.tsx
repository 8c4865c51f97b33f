/*
 * Draws a framed text button whose colours tell three states apart: chosen, free to choose and not
 * selectable. It holds no state of its own; the owner passes `selected` and learns of a press
 * through `btnClick`.
 */
import { Pressable, type StyleProp, StyleSheet, Text, type TextStyle, type ViewStyle } from 'react-native'
import { look } from '@/components/look'
import { color, size } from '@/styles'

export interface PopBtnProps {
  title?: string
  btnClick?: () => void
  selected?: boolean
  selectable?: boolean
  /**
   * Applied in every state, so an owner that wants it for the chosen button alone must pass it
   * only then.
   */
  selectedStyle?: StyleProp<ViewStyle>
  selectedTitleStyle?: StyleProp<TextStyle>
}

/** A text in a thin frame, which is blue while it is the chosen one. */
export function PopBtn({ title, btnClick, selected = false, selectable = true, ...props }: PopBtnProps) {
  // Not selectable outranks selected: with both, the text is grey. The frame shares this colour
  // except on a button that is selectable and not chosen.
  const ink = selectable ? (selected ? color.accent : look.ink) : color.grayLight2
  return (
    <Pressable
      role="button"
      aria-label={title}
      aria-pressed={selected}
      disabled={!selectable}
      onPress={() => btnClick?.()}
      style={({ pressed }) => [
        styles.frame,
        { borderColor: selected || !selectable ? ink : color.bgG },
        props.selectedStyle,
        pressed && styles.held,
      ]}
    >
      <Text style={[{ fontSize: size.fontSize.fontSizeSm, color: ink }, props.selectedTitleStyle]}>
        {title}
      </Text>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  frame: {
    minWidth: 60,
    minHeight: 44,
    paddingHorizontal: 12,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 10,
    backgroundColor: look.surface,
  },
  held: { opacity: 0.8 },
})
