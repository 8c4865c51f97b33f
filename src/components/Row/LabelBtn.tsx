import { Pressable, type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native'
import { color, size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { isDark, look } from '../look'

export interface LabelBtnProps {
  /** What the value is, for those who can't see its place. */
  title?: string
  value?: string
  getValue?: (value: string) => void
  style?: StyleProp<ViewStyle>
}

/** A value on a light button. */
export function LabelBtn({ title, value = '', getValue, style }: LabelBtnProps) {
  return (
    <Pressable
      role="button"
      aria-label={title}
      aria-description={value}
      onPress={() => getValue?.(value)}
      style={({ pressed }) => [
        styles.button,
        { minHeight: Math.max(46, scaleSize(60)) },
        style,
        pressed && styles.held,
      ]}
    >
      <Text style={[styles.value, { fontSize: size.fontSize.fontSizeXXl }]}>{value}</Text>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: {
    flexGrow: 1,
    paddingHorizontal: 12,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: isDark ? look.held : color.gray5,
  },
  held: { opacity: 0.7 },
  value: { color: look.ink, textAlign: 'center' },
})
