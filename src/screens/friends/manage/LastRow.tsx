import { Pressable, StyleSheet, Text } from 'react-native'
import { look } from '@/components/look'
import { size } from '@/styles'

/** The last entry of a friend's or a group's settings: it ends things for good. */
export const LastRow = ({ title, onPress }: { title: string; onPress: () => void }) => (
  <Pressable role="button" onPress={onPress} style={({ pressed }) => [styles.row, pressed && styles.held]}>
    <Text style={[styles.title, { fontSize: size.fontSize.fontSizeLg }]}>{title}</Text>
  </Pressable>
)

const styles = StyleSheet.create({
  row: {
    minHeight: 60,
    marginTop: 20,
    paddingHorizontal: 16,
    alignItems: 'center',
    justifyContent: 'center',
  },
  held: { backgroundColor: look.held },
  title: { color: look.alarm, fontWeight: '600', textAlign: 'center' },
})
