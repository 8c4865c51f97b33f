/*
 * Draws the head of a section without keeping any state: the owner passes `isFolded`, changes it
 * in `onPress` and shows or hides the rows to match. The optional button stands beside the
 * pressable title, not inside it, so that pressing it runs its own action and doesn't fold the
 * section.
 */
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { MTBtn } from '@/components'
import { look } from '@/components/look'
import { size } from '@/styles'

interface SectionHeadProps {
  title: string
  /**
   * Picks the arrow image and is told, negated, to screen readers as `aria-expanded`.
   */
  isFolded: boolean
  onPress(): void
  /**
   * `title` is heard, not seen: it is joined with the section's title as the button's label.
   */
  button?: { title: string; image: { uri: string }; action(): void }
}

/** Above the rows of a section, which it folds and unfolds. */
export function SectionHead({ title, isFolded, onPress, button }: SectionHeadProps) {
  const { list_section_packup, list_section_spread } = getThemeAssets().publicAssets
  return (
    <View style={styles.head}>
      <Pressable
        role="button"
        aria-expanded={!isFolded}
        onPress={onPress}
        style={({ pressed }) => [styles.section, pressed && styles.held]}
      >
        <Image source={isFolded ? list_section_packup : list_section_spread} style={styles.icon} />
        <Text style={[styles.name, { fontSize: size.fontSize.fontSizeMd }]}>{title}</Text>
      </Pressable>
      {button && (
        <MTBtn
          aria-label={`${button.title} ${title}`}
          image={button.image}
          onPress={button.action}
          style={styles.button}
          imageStyle={styles.icon}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  head: { minHeight: 50, flexDirection: 'row', alignItems: 'center', backgroundColor: look.held },
  section: {
    flex: 1,
    minHeight: 50,
    paddingHorizontal: 8,
    gap: 4,
    flexDirection: 'row',
    alignItems: 'center',
  },
  held: { opacity: 0.6 },
  name: { flex: 1, fontWeight: '600', color: look.ink, textAlign: 'left' },
  button: { width: 52, height: 48 },
  icon: { width: 26, height: 26 },
})
