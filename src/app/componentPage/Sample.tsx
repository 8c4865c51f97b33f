import type { ReactNode } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { look } from '@/components/look'

/** One component in one state, with what makes it so. */
export function Sample({ name, children }: { name: string; children: ReactNode }) {
  return (
    <View style={styles.sample}>
      <Text style={styles.name}>{name}</Text>
      {children}
    </View>
  )
}

const styles = StyleSheet.create({
  sample: { gap: 6, alignItems: 'flex-start' },
  name: { fontSize: 13, color: look.quiet },
})
