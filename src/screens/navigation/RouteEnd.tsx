import { StyleSheet, Text, View } from 'react-native'
import { TouchableItem } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { size } from '@/styles'

interface RouteEndProps {
  isStart: boolean
  name?: string
  /** Said before the name to those who don't see the dot. */
  label?: string
  onPress(): void
}

/** One end of a route: a green or a red dot and its name. A tap chooses it anew. */
export function RouteEnd({ isStart, name, label, onPress }: RouteEndProps) {
  const { SELECT_START_POINT, SELECT_DESTINATION } = words().Map_Main_Menu
  return (
    <TouchableItem aria-label={label && `${label}: ${name}`} style={styles.row} onPress={onPress}>
      <View style={[styles.dot, { backgroundColor: isStart ? '#2E9E4F' : '#E0452F' }]} />
      <Text numberOfLines={2} style={[styles.name, { fontSize: size.fontSize.fontSizeMd }]}>
        {name || (isStart ? SELECT_START_POINT : SELECT_DESTINATION)}
      </Text>
    </TouchableItem>
  )
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 52,
    paddingHorizontal: 14,
    paddingVertical: 8,
  },
  dot: { width: 12, height: 12, borderRadius: 6 },
  name: { flex: 1, color: look.ink, textAlign: 'left' },
})
