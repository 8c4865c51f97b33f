import { StyleSheet, Text } from 'react-native'
import { look } from '@/components/look'
import { useDevice } from '@/components/useDevice'
import { words } from '@/language'
import { color, size } from '@/styles'

/** Stands at the map that is open. */
export function CurrentMapBadge() {
  const isNarrow = useDevice().width < 360
  return (
    <Text style={[styles.badge, isNarrow && styles.narrow, { fontSize: size.fontSize.fontSizeXs }]}>
      {words().Map_Main_Menu.CURRENT_MAP}
    </Text>
  )
}

const styles = StyleSheet.create({
  badge: {
    paddingVertical: 4,
    paddingHorizontal: 10,
    borderRadius: 12,
    textAlign: 'center',
    color: look.surface,
    backgroundColor: color.accent,
  },
  narrow: { maxWidth: 76, paddingHorizontal: 6 },
})
