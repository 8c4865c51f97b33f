/*
 * Draws a pressable icon, title or both, and settles how it answers a tap. Without a reason in
 * `whyNot`, `enabled` decides whether the caller's `onPress` can run. With one, the props built by
 * the `whyNot` helper take the place of both, so the button stays pressable and can explain
 * itself.
 */
import {
  type GestureResponderEvent,
  Image,
  type ImageResizeMode,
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
import { color, size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { whyNot } from '../whyNot'

export interface ImageButtonProps {
  icon?: ImageSourcePropType
  title?: string
  /** "row": the title stands beside the icon. */
  direction?: 'column' | 'row'
  /**
   * Blocks the press only while `whyNot` is undefined; beside a reason it affects nothing but the
   * dimming.
   */
  enabled?: boolean
  /** Given while it can do nothing: the button is dim, and a tap says this. */
  whyNot?: string
  onPress?: (event: GestureResponderEvent) => void
  activeOpacity?: number
  resizeMode?: ImageResizeMode
  containerStyle?: StyleProp<ViewStyle>
  titleStyle?: StyleProp<TextStyle>
  iconBtnStyle?: StyleProp<ViewStyle>
  iconStyle?: StyleProp<ImageStyle>
  /** What it does, for a button without a title. */
  'aria-label'?: string
}

/** An icon, with or without a title. */
export function ImageButton(props: ImageButtonProps) {
  const {
    icon,
    title,
    direction = 'column',
    enabled = true,
    whyNot: reason,
    activeOpacity = 0.8,
    resizeMode = 'contain',
  } = props
  // An empty title counts as none, so without an icon nothing is drawn and no blank 44-unit target
  // is left behind.
  if (!icon && !title) return null
  const edge = scaleSize(50)
  // Later styles win: while a finger holds a dimmed button its opacity is `activeOpacity`, by
  // default 0.8, not 0.4 and not the product of both. An empty string in `whyNot` still counts as
  // a reason, because the test is for undefined.
  return (
    <Pressable
      role="button"
      aria-label={props['aria-label'] ?? title}
      {...(reason === undefined ? { disabled: !enabled, onPress: props.onPress } : whyNot(reason))}
      style={({ pressed }) => [
        styles.button,
        { flexDirection: direction },
        (!enabled || reason !== undefined) && styles.off,
        props.containerStyle,
        pressed && { opacity: activeOpacity },
      ]}
    >
      {icon && (
        <View style={props.iconBtnStyle}>
          <Image
            source={icon}
            resizeMode={resizeMode}
            style={[{ width: edge, height: edge }, props.iconStyle]}
          />
        </View>
      )}
      {Boolean(title) && (
        <Text
          numberOfLines={2}
          style={[styles.title, { fontSize: size.fontSize.fontSizeSm }, props.titleStyle]}
        >
          {title}
        </Text>
      )}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: { minWidth: 44, minHeight: 44, gap: 4, alignItems: 'center', justifyContent: 'center' },
  off: { opacity: 0.4 },
  title: { color: color.accent, textAlign: 'center' },
})
