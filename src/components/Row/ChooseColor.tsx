/*
 * Wraps a swatch in a `ValueButton` and gives both the same value, so a missing one is blue for
 * the button as well as for the eye.
 */
import { StyleSheet, View } from 'react-native'
import { color } from '@/styles'
import { ValueButton, type ValueButtonProps } from './ValueButton'

/** Shows a colour; a tap asks for another one. */
export const ChooseColor = ({ value = 'blue', ...props }: ValueButtonProps) => (
  <ValueButton {...props} value={value} style={[styles.frame, props.style]}>
    <View style={[styles.swatch, { backgroundColor: value }]} />
  </ValueButton>
)

const styles = StyleSheet.create({
  frame: { padding: 2, borderWidth: 1, borderColor: color.bgG },
  swatch: { flex: 1, borderRadius: 5 },
})
