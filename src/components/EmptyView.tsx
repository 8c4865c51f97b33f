import type { ReactNode } from 'react'
import { type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native'
import { words } from '@/language'
import { size } from '@/styles'
import { look } from './look'

export interface EmptyViewProps {
  /** "No data" by default. */
  title?: string
  titleStyle?: StyleProp<TextStyle>
  style?: StyleProp<ViewStyle>
  /** Drawn in place of the title. */
  children?: ReactNode
}

/** Fills the place of a list that has nothing to show. */
export function EmptyView({ title, titleStyle, style, children }: EmptyViewProps) {
  return (
    <View style={[styles.view, style]}>
      {children ?? (
        <Text style={[styles.title, { fontSize: size.fontSize.fontSizeLg }, titleStyle]}>
          {title ?? words().Application.NO_DATA}
        </Text>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  view: {
    flex: 1,
    padding: 24,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: look.surface,
  },
  title: { color: look.quiet, textAlign: 'center', whiteSpace: 'pre-wrap' },
})
