import { Pressable, StyleSheet, Text } from 'react-native'
import { look } from '@/components/look'
import { whyNot } from '@/components/whyNot'
import { words } from '@/language'
import { color, size } from '@/styles'

/** The button at the right of a header that keeps the choice. It is grey while nothing has changed. */
export function SaveButton({
  title,
  enabled,
  onPress,
}: {
  title: string
  enabled: boolean
  onPress(): void
}) {
  return (
    <Pressable
      role="button"
      {...(enabled ? { onPress } : whyNot(words().Application.NOTHING_CHANGED))}
      style={({ pressed }) => [styles.save, pressed && styles.held]}
    >
      <Text
        style={{
          fontSize: size.fontSize.fontSizeLg,
          fontWeight: '600',
          color: enabled ? look.ink : color.bgG,
        }}
      >
        {title}
      </Text>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  save: { minWidth: 56, minHeight: 44, paddingHorizontal: 8, alignItems: 'center', justifyContent: 'center' },
  held: { backgroundColor: look.held },
})
