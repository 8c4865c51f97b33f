import { type Ref, useImperativeHandle, useRef, useState } from 'react'
import {
  type GestureResponderEvent,
  Image,
  type ImageSourcePropType,
  type ImageStyle,
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  type ViewStyle,
} from 'react-native'
import { size as sizes } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { constUtil } from '../constUtil'
import { look } from '../look'
import { whyNot } from '../whyNot'

export interface MTBtnHandle {
  setNativeProps(props: PressableProps): void
}

export interface MTBtnProps {
  ref?: Ref<MTBtnHandle>
  image?: ImageSourcePropType
  /** Shown while the button is selected; in "flash" mode while a finger holds it. */
  selectedImage?: ImageSourcePropType
  selected?: boolean
  /** "flash": answers at the end of every press, also when the finger slid off. */
  selectMode?: 'normal' | 'flash'
  title?: string
  size?: 'large' | 'normal' | 'small'
  onPress?: (event: GestureResponderEvent) => void
  onPressIn?: () => void
  onPressOut?: () => void
  /** When given, a press shows by fading to `activeOpacity` in place of a grey ground. */
  opacity?: number
  activeOpacity?: number
  textColor?: string
  /** Given while it can do nothing: the button is dim, and a tap says this. */
  whyNot?: string
  /** Between picture and title. */
  separator?: number
  style?: StyleProp<ViewStyle>
  imageStyle?: StyleProp<ImageStyle>
  textStyle?: StyleProp<TextStyle>
  'aria-label'?: string
}

/** A finger that trembles presses once. By its own time: a busy device hears of several presses at once. */
const REPEAT = 100

/** A button of the map's toolbars: a picture, its title below. */
export function MTBtn(props: MTBtnProps) {
  const {
    image,
    selectedImage,
    selectMode = 'normal',
    title,
    size = 'normal',
    opacity,
    activeOpacity = 1,
  } = props
  const [native, setNativeProps] = useState<PressableProps>({})
  const [held, setHeld] = useState(false)
  const lastPress = useRef(Number.NEGATIVE_INFINITY)
  useImperativeHandle(props.ref, () => ({ setNativeProps }), [])

  function press(event: GestureResponderEvent) {
    const { timeStamp } = event
    if (timeStamp - lastPress.current < REPEAT) return
    lastPress.current = timeStamp
    props.onPress?.(event)
  }
  function endFlash(event: GestureResponderEvent) {
    setHeld(false)
    if (props.onPressOut) props.onPressOut()
    else props.onPress?.(event)
  }
  const answers =
    selectMode === 'flash'
      ? // Without a press to tell of, the end of a quick tap isn't told either.
        { onPress() {}, onPressIn: props.onPressIn ?? (() => setHeld(true)), onPressOut: endFlash }
      : { onPress: press, onPressIn: () => props.onPressIn?.(), onPressOut: () => props.onPressOut?.() }

  const isSelected = selectMode === 'flash' ? held : props.selected
  const shown = (isSelected && selectedImage) || image
  const edge = scaleSize(size === 'large' ? 65 : 60)
  const { fontSizeMd, fontSizeSm, fontSizeXs } = sizes.fontSize
  const fontSize = { large: fontSizeMd, normal: fontSizeSm, small: fontSizeXs }[size]
  const showsPress =
    (opacity ?? -1) < 0 ? { backgroundColor: constUtil.UNDERLAYCOLOR_TINT } : { opacity: activeOpacity }

  return (
    <Pressable
      role="button"
      aria-label={props['aria-label'] ?? title}
      aria-pressed={props.selected}
      {...answers}
      {...(props.whyNot !== undefined && whyNot(props.whyNot))}
      {...native}
      style={({ pressed }) => [
        styles.button,
        { opacity },
        props.style,
        props.whyNot !== undefined && styles.off,
        pressed && showsPress,
      ]}
    >
      {shown && (
        <Image
          source={shown}
          resizeMode="contain"
          style={[{ width: edge, height: edge }, props.imageStyle]}
        />
      )}
      {Boolean(title) && (
        <Text
          numberOfLines={2}
          style={[
            styles.title,
            { fontSize, marginTop: props.separator ?? 2, color: props.textColor ?? look.ink },
            props.textStyle,
          ]}
        >
          {title}
        </Text>
      )}
    </Pressable>
  )
}

MTBtn.Size = { LARGE: 'large', NORMAL: 'normal', SMALL: 'small' } as const

const styles = StyleSheet.create({
  button: { minWidth: 44, minHeight: 44, borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
  off: { opacity: 0.4 },
  title: { maxWidth: '100%', textAlign: 'center' },
})
