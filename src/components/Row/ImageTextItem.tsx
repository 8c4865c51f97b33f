/*
 * Draws a row with a picture and a text in which the caller can replace or add parts. What
 * renderLeft and renderRight draw lies outside the Pressable, so a tap there doesn't run the row's
 * onPress, while picture and words share one tap area. Each render function gets the row's props.
 * If renderImage, renderText or renderUpperText gives null or undefined, the standard part is
 * drawn instead.
 */
import type { ReactNode } from 'react'
import {
  Image,
  type ImageSourcePropType,
  type ImageStyle,
  Pressable,
  type PressableProps,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native'
import { size } from '@/styles'
import { look } from '../look'

type Draw = (props: ImageTextItemProps) => ReactNode

export interface ImageTextItemProps {
  image?: ImageSourcePropType
  imageStyle?: StyleProp<ImageStyle>
  /**
   * Also names the Pressable for screen readers, even when renderText or renderUpperText draws
   * something else.
   */
  text?: string
  textStyle?: StyleProp<TextStyle>
  /** In place of the picture. */
  renderImage?: Draw
  /** In place of all words. */
  renderText?: Draw
  /** In place of the text alone. */
  renderUpperText?: Draw
  renderBottomText?: Draw
  /** Beside the part that answers to a tap. */
  renderLeft?: Draw
  renderRight?: Draw
  onPress?: () => void
  disableTouch?: boolean
  contentStyle?: StyleProp<ViewStyle>
  seperatorStyle?: StyleProp<ViewStyle>
  /** For a part that is more than a button. */
  touch?: PressableProps
}

/** A row with a picture and a text, and room for more on every side. */
export function ImageTextItem(props: ImageTextItemProps) {
  // Without an onPress here or in touch the Pressable is disabled. The props in touch are spread
  // after the row's own role, label, disabled and onPress and win over them, but a style in touch
  // is lost, because the row sets its own style last.
  const { image, text, renderLeft, renderRight, onPress, disableTouch = false } = props
  const fontSize = size.fontSize.fontSizeLg
  return (
    <>
      <View style={[styles.row, props.contentStyle]}>
        {renderLeft?.(props)}
        <Pressable
          role={onPress ? 'button' : undefined}
          aria-label={text}
          disabled={disableTouch || !(onPress || props.touch?.onPress)}
          onPress={onPress && (() => onPress())}
          {...props.touch}
          style={({ pressed }) => [styles.main, !renderLeft && styles.first, pressed && styles.held]}
        >
          {props.renderImage?.(props) ??
            (image && <Image source={image} resizeMode="contain" style={[styles.image, props.imageStyle]} />)}
          {props.renderText?.(props) ?? (
            <View style={styles.words}>
              {props.renderUpperText?.(props) ?? (
                <Text numberOfLines={1} style={[styles.text, { fontSize }, props.textStyle]}>
                  {text}
                </Text>
              )}
              {props.renderBottomText?.(props)}
            </View>
          )}
        </Pressable>
        {renderRight?.(props)}
      </View>
      <View style={[styles.separator, props.seperatorStyle]} />
    </>
  )
}

/**
 * The minWidth of 0 lets the words shrink, so that a long text is cut to its one line and leaves
 * room for the right part.
 */
const styles = StyleSheet.create({
  row: { width: '100%', flexDirection: 'row' },
  main: {
    flex: 1,
    minHeight: 64,
    minWidth: 0,
    gap: 14,
    paddingVertical: 8,
    flexDirection: 'row',
    alignItems: 'center',
    outlineOffset: -3,
  },
  first: { paddingStart: 16 },
  held: { backgroundColor: look.held },
  image: { width: 36, height: 36 },
  words: { flex: 1, minWidth: 0, gap: 4 },
  text: { color: look.ink, textAlign: 'left' },
  separator: { height: 1, backgroundColor: look.line },
})
