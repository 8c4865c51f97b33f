import { ScrollView, StyleSheet, Text } from 'react-native'
import { look } from '../look'

/** What a question is about, one below the other. Long lists scroll, so that its buttons stay in sight. */
export const NameList = ({ names }: { names: readonly string[] }) => (
  <ScrollView style={styles.list}>
    {names.map((name) => (
      <Text key={name} style={styles.name}>
        {name}
      </Text>
    ))}
  </ScrollView>
)

const styles = StyleSheet.create({
  list: { maxHeight: 120 },
  name: { color: look.quiet, textAlign: 'center', overflowWrap: 'anywhere' } as object,
})
