import { useState } from 'react'
import { Image, Pressable, ScrollView, StyleSheet, Text } from 'react-native'
import { getPublicAssets } from '@/assets'
import { look } from '@/components/look'
import { colorMode } from '@/store/settingMenus'
import { size } from '@/styles'

/** The map's colour modes. A tap shows the map in that mode at once. */
export function ColorModeList({ present }: { present?: string }) {
  const [chosen, choose] = useState(present)
  return (
    <ScrollView role="radiogroup" style={styles.list}>
      {colorMode().map(({ value, action }) => (
        <Pressable
          key={value}
          role="radio"
          aria-label={value}
          aria-checked={value === chosen}
          onPress={async () => {
            if (await action()) choose(value)
          }}
          style={({ pressed }) => [styles.row, pressed && styles.held]}
        >
          <Text style={[styles.text, { fontSize: size.fontSize.fontSizeLg }]}>{value}</Text>
          {value === chosen && <Image source={getPublicAssets().common.icon_confirm} style={styles.mark} />}
        </Pressable>
      ))}
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  list: { flex: 1, backgroundColor: look.surface },
  row: {
    minHeight: 52,
    gap: 12,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
    outlineOffset: -3,
  },
  held: { backgroundColor: look.held },
  text: { flex: 1, color: look.ink, textAlign: 'left' },
  mark: { width: 26, height: 26 },
})
