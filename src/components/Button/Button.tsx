import {
  ActivityIndicator,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  type ViewStyle,
} from 'react-native'
import { color, size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { isDark, look } from '../look'

export interface ButtonProps {
  title?: string
  /** Blue does what the page or the question is about, red deletes, GRAY is the other way. Anything else is drawn blue. */
  type?: 'BLUE' | 'RED' | 'GRAY'
  /** False while something is still missing: it is pale then, and screen readers say so. It answers, to say what. */
  isReady?: boolean
  /** Shows that its action hasn't ended. */
  isRunning?: boolean
  onPress?: () => void
  /** A finger holds it down, or no longer. */
  onHold?: (isHeld: boolean) => void
  activeOpacity?: number
  style?: StyleProp<ViewStyle>
  titleStyle?: StyleProp<TextStyle>
  /** Says more than the title, where several buttons bear the same one. */
  'aria-label'?: string
}

interface Look {
  ground: string
  edge: string
  ink: string
}
const filled = (ground: string): Look => ({ ground, edge: ground, ink: color.white })
const blue = filled(color.accent)
const looks: Record<string, Look> = {
  RED: filled(color.red1),
  GRAY: { ground: look.surface, edge: color.accent, ink: isDark ? look.ink : color.accent },
}
const notYet: Look = { ground: look.held, edge: look.line, ink: look.hint }

/** A text on a pill. */
export function Button({
  title,
  type = 'BLUE',
  isReady = true,
  isRunning,
  onPress,
  onHold,
  activeOpacity = 0.8,
  style,
  titleStyle,
  ...name
}: ButtonProps) {
  const { ground, edge, ink } = isReady ? (looks[type] ?? blue) : notYet
  return (
    <Pressable
      role="button"
      aria-label={title}
      {...name}
      aria-disabled={!isReady || undefined}
      aria-busy={isRunning}
      onPress={() => onPress?.()}
      onPressIn={() => onHold?.(true)}
      onPressOut={() => onHold?.(false)}
      style={({ pressed }) => [
        styles.pill,
        {
          minHeight: Math.max(44, scaleSize(60)),
          minWidth: scaleSize(100),
          backgroundColor: ground,
          borderColor: edge,
        },
        style,
        pressed && { opacity: activeOpacity },
      ]}
    >
      {isRunning && <ActivityIndicator aria-hidden size="small" color={ink} />}
      <Text
        style={[styles.title, { color: ink, fontSize: Math.max(16, size.fontSize.fontSizeSm) }, titleStyle]}
      >
        {title}
      </Text>
    </Pressable>
  )
}

Button.Type = { BLUE: 'BLUE', RED: 'RED', GRAY: 'GRAY' } as const

const styles = StyleSheet.create({
  pill: {
    paddingHorizontal: 20,
    paddingVertical: 5,
    gap: 8,
    borderWidth: 1.5,
    borderRadius: 22,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
  },
  title: { flexShrink: 1, fontWeight: '600', textAlign: 'center' },
})
