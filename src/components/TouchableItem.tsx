/*
 * Turns any content into one button that fades while it is held.
 */
import type { ReactNode } from 'react'
import { Pressable, type StyleProp, StyleSheet, type ViewStyle } from 'react-native'

export interface TouchableItemProps {
  onPress?: () => void
  style?: StyleProp<ViewStyle>
  children?: ReactNode
  'aria-label'?: string
}

/** Makes one button of what it holds. */
export function TouchableItem({ onPress, style, ...props }: TouchableItemProps) {
  // `onPress` is called without the press event, so a function with optional parameters of its own
  // gets no stray argument.
  return (
    <Pressable
      role="button"
      onPress={() => onPress?.()}
      style={({ pressed }) => [style, pressed && styles.held]}
      {...props}
    />
  )
}

const styles = StyleSheet.create({ held: { opacity: 0.6 } })
