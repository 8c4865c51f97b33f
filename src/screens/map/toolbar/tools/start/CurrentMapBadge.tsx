import { StyleSheet, Text } from 'react-native'
import { look } from '@/components/look'
import { words } from '@/language'
import { color, size } from '@/styles'

/** Stands at the map that is open. */
export function CurrentMapBadge() {
  return (
    <Text style={[styles.badge, { fontSize: size.fontSize.fontSizeXs }]}>
      {words().Map_Main_Menu.CURRENT_MAP}
    </Text>
  )
}

const styles = StyleSheet.create({
  badge: {
    paddingVertical: 4,
    paddingHorizontal: 6,
    // The date of the map needs the rest of a narrow list.
    maxWidth: '32%',
    borderRadius: 12,
    textAlign: 'center',
    color: look.surface,
    backgroundColor: color.accent,
  },
})
