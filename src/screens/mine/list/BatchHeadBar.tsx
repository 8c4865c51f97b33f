/*
 * Draws the bar of a list in which several rows can be ticked: a checkbox for all of them and the
 * number ticked. It keeps no state, so a tap only calls the owner, who has to hand in new counts
 * for the bar to change.
 */
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { look } from '@/components/look'
import { filled, words } from '@/language'
import { size } from '@/styles'

export interface BatchHeadBarProps {
  /**
   * How many rows are ticked, out of `total`.
   */
  select: number
  total: number
  selectAll: () => void
  deselectAll: () => void
}

/** Ticks all rows of a list or none, and counts those that are. */
export function BatchHeadBar({ select, total, selectAll, deselectAll }: BatchHeadBarProps) {
  const { icon_check, icon_uncheck } = getPublicAssets().common
  // In an empty list 0 equals 0, so without the first condition the box would appear ticked. With
  // 2 of 3 it is unticked, and a tap calls `selectAll`.
  const isAll = total > 0 && select === total
  const fontSize = size.fontSize.fontSizeMd
  return (
    <View style={styles.bar}>
      <Pressable
        role="checkbox"
        aria-label={words().Profile.SELECT_ALL}
        aria-checked={isAll}
        onPress={select === total ? deselectAll : selectAll}
        style={styles.all}
      >
        <Image source={isAll ? icon_check : icon_uncheck} style={styles.check} />
        <Text style={[styles.text, { fontSize }]}>{words().Profile.SELECT_ALL}</Text>
      </Pressable>
      <Text role="status" style={[styles.text, { fontSize }]}>
        {filled(words().Application.ROWS_SELECTED, { select })}
      </Text>
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {
    minHeight: 52,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    backgroundColor: look.held,
  },
  all: { minHeight: 48, gap: 14, flexDirection: 'row', alignItems: 'center' },
  check: { width: 24, height: 24 },
  text: { color: look.ink },
})
