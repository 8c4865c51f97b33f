import { Pressable, type StyleProp, StyleSheet, Text, type TextStyle, type ViewStyle } from 'react-native'
import { color, size } from '@/styles'
import { scaleSize } from '@/utils/screen'

export interface ButtonProps {
  title?: string
  /** Anything else than these is drawn blue. */
  type?: 'BLUE' | 'RED' | 'GRAY'
  onPress?: () => void
  activeOpacity?: number
  style?: StyleProp<ViewStyle>
  titleStyle?: StyleProp<TextStyle>
}

const grounds: Record<string, string> = { RED: color.red1, GRAY: color.image_bg_white }

/** A text on a coloured pill. */
export function Button({
  title,
  type = 'BLUE',
  onPress,
  activeOpacity = 0.8,
  style,
  titleStyle,
}: ButtonProps) {
  return (
    <Pressable
      role="button"
      aria-label={title}
      onPress={() => onPress?.()}
      style={({ pressed }) => [
        styles.pill,
        {
          minHeight: Math.max(44, scaleSize(60)),
          minWidth: scaleSize(100),
          backgroundColor: grounds[type] ?? color.accent,
        },
        style,
        pressed && { opacity: activeOpacity },
      ]}
    >
      <Text style={[styles.title, { fontSize: Math.max(16, size.fontSize.fontSizeSm) }, titleStyle]}>
        {title}
      </Text>
    </Pressable>
  )
}

Button.Type = { BLUE: 'BLUE', RED: 'RED', GRAY: 'GRAY' } as const

const styles = StyleSheet.create({
  pill: {
    paddingHorizontal: 22,
    paddingVertical: 6,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { color: color.white, fontWeight: '600', textAlign: 'center' },
})
