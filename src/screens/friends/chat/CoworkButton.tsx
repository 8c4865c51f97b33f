import { Pressable, StyleSheet, Text } from 'react-native'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { zIndexLevel } from '@/styles'

/** Leads from the conversation back to the map that its people work on. */
export const CoworkButton = ({ onPress }: { onPress: () => void }) => (
  <Pressable
    role="button"
    onPress={onPress}
    style={({ pressed }) => [styles.button, { zIndex: zIndexLevel.THREE }, pressed && styles.held]}
  >
    <Text numberOfLines={1} style={styles.title}>
      {words().Friends.GO_COWORK}
    </Text>
  </Pressable>
)

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    top: 72,
    right: 16,
    minWidth: 56,
    height: 56,
    paddingHorizontal: 12,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(45, 45, 47, 0.92)',
  },
  held: { opacity: 0.7 },
  title: { color: '#ffffff', fontSize: letters(15), fontWeight: '600' },
})
