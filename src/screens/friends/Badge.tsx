import { StyleSheet, Text, View } from 'react-native'

/** The first letter of a name on a disc. */
export function Badge({ name, size = 40 }: { name: string; size?: number }) {
  const [first = ''] = name.trim()
  return (
    <View aria-hidden style={[styles.disc, { width: size, height: size, borderRadius: size / 2 }]}>
      <Text style={[styles.letter, { fontSize: size / 2 }]}>{first.toUpperCase()}</Text>
    </View>
  )
}

const styles = StyleSheet.create({
  disc: { flexShrink: 0, alignItems: 'center', justifyContent: 'center', backgroundColor: '#2073a6' },
  letter: { color: '#ffffff', fontWeight: '600' },
})
