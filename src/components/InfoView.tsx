/*
 * Draws a centred picture with an optional text below it, filling the space its parent gives.
 */
import {
  Image,
  type ImageResizeMode,
  type ImageSourcePropType,
  type ImageStyle,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
} from 'react-native'
import { size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { look } from './look'

export interface InfoViewProps {
  /** Without it nothing shows. */
  image?: ImageSourcePropType
  /**
   * Undefined or empty leaves out the text element, and with it the gap below the picture.
   */
  title?: string
  imgResizeMode?: ImageResizeMode
  /**
   * Comes after the default size of 400 × 300 scaled units, so a width or height given here wins.
   */
  imgStyle?: StyleProp<ImageStyle>
  /**
   * Comes last too, so it can replace the colour and the font size.
   */
  titleStyle?: StyleProp<TextStyle>
}

/** A picture that says why a page is empty, and the words for it. */
export function InfoView({ image, title, imgResizeMode = 'contain', imgStyle, titleStyle }: InfoViewProps) {
  if (!image) return null
  return (
    <View style={styles.view}>
      <Image
        source={image}
        resizeMode={imgResizeMode}
        style={[{ width: scaleSize(400), height: scaleSize(300) }, imgStyle]}
      />
      {Boolean(title) && (
        <Text style={[styles.title, { fontSize: size.fontSize.fontSizeMd }, titleStyle]}>{title}</Text>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  view: { flex: 1, padding: 16, gap: 12, alignItems: 'center', justifyContent: 'center' },
  title: { color: look.quiet, textAlign: 'center', whiteSpace: 'pre-wrap' },
})
