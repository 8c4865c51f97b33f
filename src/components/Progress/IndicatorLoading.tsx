/*
 * Draws a spinner with an optional title below or beside it. It keeps no state: the owner shows
 * it, stops it and styles each of its parts through the properties.
 */
import {
  ActivityIndicator,
  type StyleProp,
  StyleSheet,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native'
import { color, size } from '@/styles'
import { look } from '../look'

export interface IndicatorLoadingProps {
  /**
   * Also the name that screen readers get. Without it no text is drawn.
   */
  title?: string
  /** In which the title follows the indicator. */
  flexDirection?: 'column' | 'row'
  loadingColor?: string
  /**
   * Only an explicit false stops the spinner; left out, it turns.
   */
  loadingAnimating?: boolean
  style?: StyleProp<ViewStyle>
  loadingStyle?: StyleProp<ViewStyle>
  titleStyle?: StyleProp<TextStyle>
}

/** Says within a page that something is on its way. */
export function IndicatorLoading({ title, flexDirection = 'column', ...props }: IndicatorLoadingProps) {
  // The role and the name sit on the box, so the spinner is hidden from screen readers and isn't
  // announced a second time.
  return (
    <View role="progressbar" aria-label={title} style={[styles.box, { flexDirection }, props.style]}>
      <ActivityIndicator
        aria-hidden
        color={props.loadingColor ?? color.accent}
        animating={props.loadingAnimating !== false}
        style={props.loadingStyle}
      />
      {Boolean(title) && (
        <Text style={[styles.title, { fontSize: size.fontSize.fontSizeXs }, props.titleStyle]}>{title}</Text>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  box: { minHeight: 50, gap: 6, alignItems: 'center', justifyContent: 'center' },
  title: { color: look.ink, textAlign: 'center' },
})
