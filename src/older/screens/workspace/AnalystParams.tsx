/*
 * Shows the fixed word 'analyst' in the middle of a page, without props or state.
 */
import { StyleSheet, Text, View } from 'react-native'
import { look } from '@/components/look'

export const AnalystParams = () => (
  <View style={styles.page}>
    <Text style={styles.text}>analyst</Text>
  </View>
)

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: look.surface },
  text: { color: look.ink },
})
