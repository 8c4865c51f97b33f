import type { ReactNode } from 'react'
import { Pressable, type StyleProp, StyleSheet, type ViewStyle } from 'react-native'
import { scaleSize } from '@/utils/screen'

export interface ValueButtonProps {
  /** What the value is, for those who can't see its place. */
  title?: string
  value?: string
  getValue?: (value: string) => void
  style?: StyleProp<ViewStyle>
}

/** Shows a value in a way of its own; a tap asks for another one. */
export function ValueButton({
  title,
  value = '',
  getValue,
  style,
  children,
}: ValueButtonProps & { children: ReactNode }) {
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
      {children}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: { flexGrow: 1, borderRadius: 8 },
  held: { opacity: 0.7 },
})
