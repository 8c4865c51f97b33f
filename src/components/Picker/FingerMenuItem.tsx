/*
 * Draws one row of a wheel: an optional picture and up to two lines of text, which turn larger and
 * white while the row is highlighted. It holds no state; the highlight and the height come from
 * the parent, and a tap hands the item back together with its index.
 */
import { Image, Pressable, StyleSheet, Text } from 'react-native'
import { color, size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { look } from '../look'
import type { WheelItem } from './FingerMenu'

export interface FingerMenuItemProps<Item extends WheelItem> {
  id?: string
  data: Item
  index: number
  /** It lies on the band. */
  highLight?: boolean
  rowHeight: number
  onPress: (row: { data: Item; index: number }) => void
}

/** A row of a wheel. */
export function FingerMenuItem<Item extends WheelItem>(props: FingerMenuItemProps<Item>) {
  const { data, index, highLight = false, rowHeight } = props
  const { fontSizeXl, fontSizeLg } = size.fontSize
  // The highlighted picture is used only on the band and falls back to the plain one, so an item
  // with just `icon` keeps it in both states. With neither, no image is drawn.
  const icon = (highLight && data.highLightIcon) || data.icon
  const edge = scaleSize(60)
  return (
    <Pressable
      id={props.id}
      role="option"
      aria-selected={highLight}
      tabIndex={-1}
      onPress={() => props.onPress({ data, index })}
      style={[styles.row, { height: rowHeight }]}
    >
      {icon && <Image source={icon} resizeMode="contain" style={{ width: edge, height: edge }} />}
      <Text
        numberOfLines={2}
        style={[styles.text, { fontSize: highLight ? fontSizeXl : fontSizeLg }, highLight && styles.onBand]}
      >
        {data.title ?? data.key}
      </Text>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  row: { paddingHorizontal: 8, gap: 8, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  text: { flexShrink: 1, color: look.ink, textAlign: 'center' },
  onBand: { color: color.white, fontWeight: '600' },
})
