/*
 * Draws one row with a tick mark and a text. It keeps no state: the owner says whether it is
 * ticked, and a press only hands the item back, so the mark changes once the owner renders it
 * anew.
 */
import { Image, StyleSheet, Text } from 'react-native'
import { getPublicAssets } from '@/assets'
import type { WheelItem } from '@/components'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { size } from '@/styles'

interface Props<Item extends WheelItem> {
  data: Item
  selected?: boolean
  onSelect?(item: Item): void
}

/** Something that can be ticked beside others. */
export function PopModalCheckItem<Item extends WheelItem>({ data, selected = false, onSelect }: Props<Item>) {
  // Read while rendering, and not when the module loads. Screen readers get the state from the
  // role and not from these pictures.
  const { icon_check, icon_uncheck } = getPublicAssets().common
  return (
    <ListRow
      role="checkbox"
      aria-checked={selected}
      aria-label={data.title ?? data.key}
      onPress={() => onSelect?.(data)}
    >
      <Image source={selected ? icon_check : icon_uncheck} style={styles.mark} />
      <Text style={[styles.text, { fontSize: size.fontSize.fontSizeLg }]}>{data.title ?? data.key}</Text>
    </ListRow>
  )
}

const styles = StyleSheet.create({
  mark: { width: 26, height: 26 },
  text: { flex: 1, color: look.ink, textAlign: 'left' },
})
