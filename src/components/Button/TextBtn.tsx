import { Pressable, type StyleProp, StyleSheet, Text, type TextStyle, type ViewStyle } from 'react-native'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { color } from '@/styles'
import { scaleSize } from '@/utils/screen'

export interface TextBtnProps {
  btnText?: string
  btnClick?: () => void
  width?: number
  height?: number
  containerStyle?: StyleProp<ViewStyle>
  textStyle?: StyleProp<TextStyle>
}

/** A text that can be pressed. */
export function TextBtn({
  btnText = words().Workspace_Tools.BUTTON,
  btnClick,
  width,
  height,
  ...props
}: TextBtnProps) {
  return (
    <Pressable
      role="button"
      aria-label={btnText}
      onPress={() => btnClick?.()}
      style={({ pressed }) => [
        styles.button,
        { minWidth: width ?? scaleSize(120), height },
        props.containerStyle,
        pressed && styles.held,
      ]}
    >
      <Text style={[styles.text, props.textStyle]}>{btnText}</Text>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: { minHeight: 44, paddingHorizontal: 8, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.8 },
  text: { fontSize: letters(17), color: color.accent, textAlign: 'center' },
})
