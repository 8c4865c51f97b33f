/*
 * Shows a row of fixed colours and hands the tapped one to the owner, as the very text it is
 * painted with.
 */
import { Pressable, StyleSheet, View } from 'react-native'
import { color } from '@/styles'
import { scaleSize } from '@/utils/screen'

/**
 * Each text also serves as its swatch's key and spoken label, so no colour may appear twice.
 */
const colors = [color.white, color.red, color.yellow, color.grassGreen, color.cyan, color.black]

/** Colours that are asked for often. */
export function PresetColorBar({ onPress }: { onPress: (color: string) => void }) {
  // Keeps swatches at least 44 wide and high where `scaleSize(60)` gives less.
  const edge = Math.max(44, scaleSize(60))
  return (
    <View style={styles.bar}>
      {colors.map((background) => (
        <Pressable
          key={background}
          role="button"
          aria-label={background}
          onPress={() => onPress(background)}
          style={({ pressed }) => [
            styles.swatch,
            { width: edge, height: edge, backgroundColor: background },
            pressed && styles.held,
          ]}
        />
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  bar: { paddingVertical: 12, flexDirection: 'row', justifyContent: 'space-between' },
  swatch: { borderWidth: 2, borderColor: '#C0C0C0', borderRadius: 8 },
  held: { opacity: 0.6 },
})
