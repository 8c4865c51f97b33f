/*
 * Draws a plain coloured line whose thickness is 1 unless the caller gives another size.
 */
import { type DimensionValue, type StyleProp, View, type ViewStyle } from 'react-native'
import { color as palette } from '@/styles'

export interface ListSeparatorProps {
  mode?: 'horizontal' | 'vertical'
  color?: string
  height?: DimensionValue
  width?: DimensionValue
  newStyle?: StyleProp<ViewStyle>
}

/** A thin line between rows, or upright between the parts of a row. */
export function ListSeparator({ mode = 'horizontal', color = palette.bgG, ...props }: ListSeparatorProps) {
  // Only the thickness is set here; the length is left to the layout around it.
  const line: ViewStyle = mode === 'vertical' ? { width: 1 } : { height: 1 }
  // Compared with undefined so that a 0 counts too.
  if (props.height !== undefined) line.height = props.height
  if (props.width !== undefined) line.width = props.width
  return <View role="separator" style={[line, { backgroundColor: color }, props.newStyle]} />
}

ListSeparator.mode = { VERTICAL: 'vertical', HORIZONTAL: 'horizontal' } as const
