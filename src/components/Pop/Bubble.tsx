/*
 * Draws a coloured message with an optional scrolling list of names below its title. The type
 * selects the colours from a fixed table. The bubble keeps no state and does not remove itself: a
 * tap only calls `onPress`, and the owner has to take it out of its list.
 */
import { Pressable, ScrollView, type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native'
import { color, size } from '@/styles'

export type BubbleType = 'info' | 'success' | 'warning' | 'error'

export interface BubbleRecord {
  title?: string
  /** What the message is about, one below the other, however many there are. */
  names?: readonly string[]
  /** Anything else than the known types looks like "info". */
  type?: BubbleType
}

export interface BubbleProps extends BubbleRecord {
  onPress?: (bubble: { title: string; type: BubbleType }) => void
  style?: StyleProp<ViewStyle>
}

/** The letters are darker than the palette's, which nobody could read in the sun. */
const looks: Record<BubbleType, { ground: string; edge: string; letters: string }> = {
  info: { ground: color.infoBg, edge: color.info, letters: '#45484F' },
  success: { ground: color.successBg, edge: color.success, letters: '#35660B' },
  warning: { ground: color.warningBg, edge: color.warning, letters: '#7A5108' },
  error: { ground: color.errorBg, edge: color.error, letters: '#A32A2A' },
}

/** A short message; a tap puts it away. */
export function Bubble({ title = '', names = [], type = 'info', onPress, style }: BubbleProps) {
  // The fallback covers a type outside the union that arrives at run time. Only the colours change
  // then; `onPress` still receives the type as it was given.
  const { ground, edge, letters } = looks[type] ?? looks.info
  const text = { color: letters, fontSize: size.fontSize.fontSizeMd }
  // The order of the styles matters: `style` may override the colours of the type, while the
  // dimming of a pressed bubble comes last and wins over both.
  return (
    <Pressable
      role="button"
      onPress={() => onPress?.({ title, type })}
      style={({ pressed }) => [
        styles.bubble,
        { backgroundColor: ground, borderColor: edge },
        style,
        pressed && styles.held,
      ]}
    >
      <Text numberOfLines={3} style={[styles.title, text]}>
        {title}
      </Text>
      {names.length > 0 && (
        <ScrollView style={styles.names}>
          {names.map((name) => (
            <Text key={name} style={[styles.name, text]}>
              {name}
            </Text>
          ))}
        </ScrollView>
      )}
    </Pressable>
  )
}

/**
 * A long list scrolls within 180 units instead of stretching the bubble, and `overflowWrap` breaks
 * a long name without spaces. The cast lets that web property past the style types.
 */
const styles = StyleSheet.create({
  bubble: {
    minHeight: 44,
    paddingVertical: 6,
    paddingHorizontal: 14,
    justifyContent: 'center',
    borderWidth: 1,
    borderLeftWidth: 5,
    borderRadius: 8,
    boxShadow: '0 2px 8px rgba(0, 0, 0, 0.25)',
  },
  held: { opacity: 0.7 },
  title: { fontWeight: '500' },
  names: { maxHeight: 180, marginTop: 4 },
  name: { paddingVertical: 2, textAlign: 'left', overflowWrap: 'anywhere' } as object,
})
