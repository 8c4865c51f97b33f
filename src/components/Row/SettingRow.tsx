import type { ReactNode } from 'react'
import {
  Image,
  type ImageSourcePropType,
  type ImageStyle,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native'
import { getPublicAssets } from '@/assets'
import { size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { look } from '../look'
import { whyNot } from '../whyNot'

export interface SettingRowProps {
  icon?: ImageSourcePropType
  title: string
  /** At the right end. */
  value?: string
  right?: ReactNode
  /** An arrow says that the row leads somewhere. Without a value or anything else at the right it is there by itself. */
  withArrow?: boolean
  /** Given while it can do nothing: the row is dim, and a tap says this. */
  whyNot?: string
  onPress?: () => void
  style?: StyleProp<ViewStyle>
  iconStyle?: StyleProp<ImageStyle>
  titleStyle?: StyleProp<TextStyle>
}

/** One line of a list of settings. */
export function SettingRow({
  icon,
  title,
  value,
  right,
  whyNot: reason,
  onPress,
  style,
  iconStyle,
  titleStyle,
  ...props
}: SettingRowProps) {
  const { withArrow = onPress && value === undefined && !right } = props
  const { fontSizeLg, fontSizeMd } = size.fontSize
  const height = { minHeight: Math.max(56, scaleSize(80)) }
  const content = (
    <>
      {icon !== undefined && <Image source={icon} style={[styles.icon, iconStyle]} />}
      <Text
        style={[styles.title, { fontSize: fontSizeLg }, reason !== undefined && styles.disabled, titleStyle]}
      >
        {title}
      </Text>
      {value !== undefined && <Text style={[styles.value, { fontSize: fontSizeMd }]}>{value}</Text>}
      {right}
      {withArrow && <Image source={getPublicAssets().common.icon_move} style={styles.arrow} />}
    </>
  )
  if (!onPress) return <View style={[styles.row, height, style]}>{content}</View>
  return (
    <Pressable
      role="button"
      aria-label={title}
      aria-description={value}
      {...(reason === undefined ? { onPress } : whyNot(reason))}
      style={({ pressed }) => [styles.row, height, pressed && styles.held, style]}
    >
      {content}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  row: {
    gap: 12,
    paddingVertical: 8,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
    outlineOffset: -3,
  },
  held: { backgroundColor: look.held },
  icon: { width: 30, height: 30 },
  // Beside the icon, whichever way the text runs.
  title: {
    flexGrow: 1,
    flexShrink: 1,
    // No word of it is torn for the sake of a long value.
    minWidth: 'min-content' as unknown as number,
    color: look.ink,
    textAlign: 'left',
  },
  disabled: { color: '#777777' },
  // Neither gives up a part of a word for the other.
  value: { flexShrink: 1, minWidth: 'auto', maxWidth: '60%', color: look.quiet, textAlign: 'right' },
  arrow: { width: 22, height: 22 },
})
