import type { ReactNode } from 'react'
import {
  Image,
  type ImageSourcePropType,
  type ImageStyle,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  type ViewStyle,
} from 'react-native'
import { getPublicAssets } from '@/assets'
import { size } from '@/styles'
import { look } from '../look'
import { whyNot } from '../whyNot'
import { ListRow } from './ListRow'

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
  const press = onPress && {
    'aria-label': title,
    'aria-description': value,
    ...(reason === undefined ? { onPress } : whyNot(reason)),
  }
  return (
    <ListRow {...press} style={[styles.row, style]}>
      {icon !== undefined && <Image source={icon} style={[styles.icon, iconStyle]} />}
      <Text
        style={[styles.title, { fontSize: fontSizeLg }, reason !== undefined && styles.disabled, titleStyle]}
      >
        {title}
      </Text>
      {value !== undefined && <Text style={[styles.value, { fontSize: fontSizeMd }]}>{value}</Text>}
      {right}
      {withArrow && <Image source={getPublicAssets().common.icon_move} style={styles.arrow} />}
    </ListRow>
  )
}

const styles = StyleSheet.create({
  row: { paddingVertical: 8 },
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
