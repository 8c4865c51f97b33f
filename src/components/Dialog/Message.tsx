/*
 * Stacks a picture, a text and further content in a centred column for the inside of a dialog.
 * Each part can be left out.
 */
import type { ReactNode } from 'react'
import { Image, type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native'
import { picture } from '@/assets/picture'
import { size } from '@/styles'
import { look } from '../look'

export interface MessageProps {
  /**
   * When missing or empty, no text element is drawn, so the column has no extra gap.
   */
  text?: string
  textStyle?: StyleProp<TextStyle>
  withPicture?: boolean
  /**
   * Laid over the column's own style, so callers can set a height or other padding.
   */
  style?: StyleProp<ViewStyle>
  /**
   * Drawn below the text.
   */
  children?: ReactNode
}

/** What a dialog says, under the picture that asks for attention. */
export function Message({ text, textStyle, withPicture = true, style, children }: MessageProps) {
  return (
    <View style={[styles.column, style]}>
      {withPicture && <Image source={picture('information-outline blue')} style={styles.picture} />}
      {Boolean(text) && (
        <Text style={[styles.text, { fontSize: size.fontSize.fontSizeLg }, textStyle]}>{text}</Text>
      )}
      {children}
    </View>
  )
}

const styles = StyleSheet.create({
  column: { paddingVertical: 18, paddingHorizontal: 20, gap: 10, alignItems: 'center' },
  picture: { width: 40, height: 40 },
  text: { maxWidth: '100%', color: look.ink, textAlign: 'center', whiteSpace: 'pre-wrap' },
})
