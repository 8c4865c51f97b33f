/*
 * Centres a value as text on a tinted ValueButton, which handles the tap and reports through
 * getValue; the caller's style comes last and so wins over the padding and the ground set here.
 */
import { StyleSheet, Text } from 'react-native'
import { color, size } from '@/styles'
import { isDark, look } from '../look'
import { ValueButton, type ValueButtonProps } from './ValueButton'

/** A value on a light button. */
export const LabelBtn = (props: ValueButtonProps) => (
  <ValueButton {...props} style={[styles.button, props.style]}>
    <Text style={[styles.value, { fontSize: size.fontSize.fontSizeXXl }]}>{props.value}</Text>
  </ValueButton>
)

const styles = StyleSheet.create({
  button: {
    paddingHorizontal: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: isDark ? look.held : color.gray5,
  },
  value: { color: look.ink, textAlign: 'center' },
})
