import { StyleSheet } from 'react-native'
import { Button } from '@/components'
import { words } from '@/language'
import { zIndexLevel } from '@/styles'

/** Leads from the conversation back to the map that its people work on. */
export const CoworkButton = ({ onPress }: { onPress: () => void }) => (
  <Button title={words().Friends.GO_COWORK} onPress={onPress} style={styles.place} />
)

const styles = StyleSheet.create({
  place: { position: 'absolute', top: 72, right: 16, zIndex: zIndexLevel.THREE },
})
