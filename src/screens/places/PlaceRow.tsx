/*
 * Draws one found or remembered place as a row that can be pressed, and leaves to the caller what
 * a press does. Name and distance share the first line, and the address gets a second one only
 * when there is one.
 */
import { Image, StyleSheet, Text, View } from 'react-native'
import { picture } from '@/assets/picture'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { size } from '@/styles'
import type { Place } from './PoiSearchUtils'

/** One place of a list: what it is called, how far it is, and its address. */
export function PlaceRow({ place, onPress }: { place: Place; onPress: () => void }) {
  // A place from the history has no distance, and an address may be empty. The spoken label drops
  // such parts, so it reads "Inn, 850m" without a trailing comma.
  const { pointName, distance, address } = place
  const { fontSizeLg, fontSizeSm } = size.fontSize
  return (
    <ListRow
      aria-label={[pointName, distance, address].filter(Boolean).join(', ')}
      onPress={onPress}
      style={styles.row}
    >
      <Image source={picture('map-marker-outline grey')} style={styles.icon} />
      <View style={styles.texts}>
        <View style={styles.first}>
          <Text numberOfLines={1} style={[styles.name, { fontSize: fontSizeLg }]}>
            {pointName}
          </Text>
          <Text style={[styles.quiet, { fontSize: fontSizeSm }]}>{distance}</Text>
        </View>
        {Boolean(address) && (
          <Text numberOfLines={1} style={[styles.quiet, { fontSize: fontSizeSm }]}>
            {address}
          </Text>
        )}
      </View>
    </ListRow>
  )
}

/**
 * The zero minimum widths let a long name shrink and be cut off, so that it doesn't push the
 * distance out of the row.
 */
const styles = StyleSheet.create({
  row: { minHeight: 60, paddingVertical: 8 },
  icon: { width: 24, height: 24 },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  first: { flexDirection: 'row', alignItems: 'baseline', gap: 12 },
  name: { flex: 1, minWidth: 0, color: look.ink, textAlign: 'left' },
  quiet: { color: look.quiet, textAlign: 'left' },
})
