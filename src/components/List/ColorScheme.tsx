/*
 * Draws a strip of equally wide blocks, one for each colour, in the order given.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native'
import { scaleSize } from '@/utils/screen'

export interface ColorSchemeProps {
  /** Channels from 0 to 255. */
  colors: readonly { r: number; g: number; b: number }[]
  /**
   * Applied last, so it can override the scaled width and height.
   */
  style?: StyleProp<ViewStyle>
}

/** Shows the colours of a scheme side by side. */
export function ColorScheme({ colors, style }: ColorSchemeProps) {
  return (
    <View style={[styles.strip, { width: scaleSize(300), height: scaleSize(30) }, style]}>
      {colors.map(({ r, g, b }, index) => (
        <View key={index} style={[styles.part, { backgroundColor: `rgb(${r}, ${g}, ${b})` }]} />
      ))}
    </View>
  )
}

/**
 * Equal `flex` shares the width: five colours in a strip 300 wide get 60 each.
 */
const styles = StyleSheet.create({
  strip: { maxWidth: '100%', flexDirection: 'row' },
  part: { flex: 1, height: '100%' },
})
