import { Pressable, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { color } from '@/styles'
import { scaleSize } from '@/utils/screen'

export interface ChooseColorProps {
  /** What has this colour. */
  title?: string
  value?: string
  getValue?: (value: string) => void
  style?: StyleProp<ViewStyle>
}

/** Shows a colour; a tap asks for another one. */
export function ChooseColor({ title, value = 'blue', getValue, style }: ChooseColorProps) {
  return (
    <Pressable
      role="button"
      aria-label={title}
      aria-description={value}
      onPress={() => getValue?.(value)}
      style={({ pressed }) => [
        styles.frame,
        { minHeight: Math.max(46, scaleSize(60)) },
        style,
        pressed && styles.held,
      ]}
    >
      <View style={[styles.swatch, { backgroundColor: value }]} />
    </Pressable>
  )
}

const styles = StyleSheet.create({
  frame: { flexGrow: 1, padding: 2, borderWidth: 1, borderColor: color.bgG, borderRadius: 8 },
  held: { opacity: 0.7 },
  swatch: { flex: 1, borderRadius: 5 },
})
