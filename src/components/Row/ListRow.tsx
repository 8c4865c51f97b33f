import type { ReactNode, Ref } from 'react'
import {
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  View,
  type ViewProps,
  type ViewStyle,
} from 'react-native'
import { look } from '../look'

export interface ListRowProps extends Omit<PressableProps, 'children' | 'style'> {
  ref?: Ref<View>
  /** What this row does in its own way, such as its height. */
  style?: StyleProp<ViewStyle>
  children: ReactNode
}

/** What rows of lists have in common: their parts side by side, a line below, and a ground of its own for the one that is held. */
export function ListRow({ onPress, style, ...props }: ListRowProps) {
  if (!onPress) return <View {...(props as ViewProps)} style={[styles.row, style]} />
  return (
    <Pressable
      {...props}
      role={props.role ?? 'button'}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.held, style]}
    />
  )
}

const styles = StyleSheet.create({
  row: {
    // A button in a plain block is else only as wide as its text.
    width: '100%',
    minHeight: 56,
    gap: 12,
    paddingVertical: 4,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
    outlineOffset: -3,
  },
  held: { backgroundColor: look.held },
})
