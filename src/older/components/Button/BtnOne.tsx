/*
 * Draws a pressable picture with an optional title below it; size, enabled state and styles come
 * from the caller.
 */
import {
  Image,
  type ImageSourcePropType,
  type ImageStyle,
  Pressable,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  type ViewStyle,
} from 'react-native'
import { look } from '@/components/look'
import { size as sizes } from '@/styles'
import { scaleSize } from '@/utils/screen'

export interface BtnOneProps {
  image?: ImageSourcePropType
  /**
   * Also the accessible name, so a button with a picture alone has no name from here without it.
   */
  title?: string
  size?: 'small' | 'large'
  disable?: boolean
  onPress?: () => void
  /**
   * Applied after the dimming of a disabled button but before that of a held one, so an opacity
   * given here replaces the first and yields to the second.
   */
  style?: StyleProp<ViewStyle>
  imageStyle?: StyleProp<ImageStyle>
  titleStyle?: StyleProp<TextStyle>
}

/** A picture with its title below. */
export function BtnOne({ image, title, size = 'large', disable = false, onPress, ...props }: BtnOneProps) {
  // The edge of the picture alone, not of the button. `imageStyle` comes after it and can override
  // it.
  const edge = scaleSize(size === 'small' ? 60 : 80)
  return (
    <Pressable
      role="button"
      aria-label={title}
      disabled={disable}
      onPress={() => onPress?.()}
      style={({ pressed }) => [styles.button, disable && styles.off, props.style, pressed && styles.held]}
    >
      {image && (
        <Image
          source={image}
          resizeMode="contain"
          style={[{ width: edge, height: edge }, props.imageStyle]}
        />
      )}
      {Boolean(title) && (
        <Text style={[styles.title, { fontSize: sizes.fontSize.fontSizeSm }, props.titleStyle]}>{title}</Text>
      )}
    </Pressable>
  )
}

// Lets callers write `BtnOne.SIZE.SMALL`; `as const` keeps the values literal, so that they fit
// the type of `size`.
BtnOne.SIZE = { SMALL: 'small', LARGE: 'large' } as const

const styles = StyleSheet.create({
  button: { minWidth: 44, minHeight: 44, gap: 4, alignItems: 'center', justifyContent: 'center' },
  off: { opacity: 0.4 },
  held: { opacity: 0.8 },
  title: { color: look.ink, textAlign: 'center' },
})
