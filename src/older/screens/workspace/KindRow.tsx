/*
 * Draws one pressable line with a name and, if a dataset type is given, the icon of that type
 * before it.
 */
import { Image, Pressable, StyleSheet, Text } from 'react-native'
import { layerIcon } from '@/components/layerIcon'
import { look } from '@/components/look'
import { letters } from '@/platform/letters'

/**
 * Only an undefined type leaves the icon out; a type of 0 still shows one.
 */
interface KindRowProps {
  name: string
  /** Of the dataset that it stands for. */
  type?: number
  onPress(): void
}

/** One of the things to choose from. */
export const KindRow = ({ name, type, onPress }: KindRowProps) => (
  <Pressable role="button" onPress={onPress} style={({ pressed }) => [styles.row, pressed && styles.held]}>
    {type !== undefined && <Image source={layerIcon(type)} style={styles.icon} />}
    <Text style={styles.name}>{name}</Text>
  </Pressable>
)

/**
 * The row has a minimum height rather than a fixed one, so larger letters can stretch it.
 */
const styles = StyleSheet.create({
  row: { minHeight: 56, paddingHorizontal: 16, gap: 12, flexDirection: 'row', alignItems: 'center' },
  held: { backgroundColor: look.held },
  icon: { width: 28, height: 28 },
  name: { flex: 1, color: look.ink, fontSize: letters(18), textAlign: 'left' },
})
