/*
 * Draws one section of a list: a head that can be pressed and, while unfolded, what lies under it.
 * The fold is state of the component itself, so callers neither set nor learn it, and a section
 * starts unfolded each time it is mounted. Under the head comes either the text for an empty list
 * or the children, not both.
 */
import { type ReactNode, useState } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { EmptyView, MTBtn } from '@/components'
import { look } from '@/components/look'
import { size } from '@/styles'

interface LayerSectionProps {
  title: string
  /**
   * `title` isn't drawn; it goes before the section's title in the accessibility label, so "Add"
   * and "Marks" are read as "Add Marks".
   */
  button?: { title: string; image: { uri: string }; action(): void }
  /** In place of rows, while there are none. */
  emptyText?: string
  /**
   * Unmounted while folded or while `emptyText` is given, so state kept inside the rows is lost
   * then.
   */
  children: ReactNode
}

/** Rows under a head that folds and unfolds them. */
export function LayerSection({ title, button, emptyText, children }: LayerSectionProps) {
  const [isFolded, setFolded] = useState(false)
  const { list_section_packup, list_section_spread } = getThemeAssets().publicAssets
  return (
    <View role="region" aria-label={title}>
      <View style={styles.head}>
        <Pressable
          role="button"
          aria-expanded={!isFolded}
          onPress={() => setFolded(!isFolded)}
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
      {!isFolded &&
        (emptyText ? (
          <EmptyView
            title={emptyText}
            style={styles.empty}
            titleStyle={{ fontSize: size.fontSize.fontSizeMd }}
          />
        ) : (
          <View role="list">{children}</View>
        ))}
    </View>
  )
}

/**
 * `section` takes the width that the 52 of `button` leaves.
 */
const styles = StyleSheet.create({
  head: { minHeight: 50, flexDirection: 'row', alignItems: 'center', backgroundColor: look.held },
  section: {
    flex: 1,
    minHeight: 50,
    paddingVertical: 6,
    paddingHorizontal: 8,
    gap: 4,
    flexDirection: 'row',
    alignItems: 'center',
  },
  held: { opacity: 0.6 },
  name: { flex: 1, fontWeight: '600', color: look.ink, textAlign: 'left' },
  button: { width: 52, height: 48 },
  icon: { width: 26, height: 26 },
  empty: { paddingVertical: 8 },
})
