/*
 * Draws a pressable heading with an arrow that points right when folded and down when open. It has
 * no state of its own: the owner must change `isFolded` in answer to `onPress`, and hide or show
 * the section itself.
 */
import { Image, Pressable, StyleSheet, Text } from 'react-native'
import { getPublicAssets } from '@/assets'
import { size } from '@/styles'
import { look } from '../look'

interface FoldingTitleProps {
  title: string
  /**
   * Screen readers get the opposite, as `aria-expanded` is true for an open section.
   */
  isFolded: boolean
  onPress: () => void
}

/** The title of a section of data. A tap folds the section or unfolds it. */
export function FoldingTitle({ title, isFolded, onPress }: FoldingTitleProps) {
  const { icon_slide_right, icon_slide_down } = getPublicAssets().common
  return (
    <Pressable
      role="button"
      aria-label={title}
      aria-expanded={!isFolded}
      onPress={onPress}
      style={styles.section}
    >
      <Image source={isFolded ? icon_slide_right : icon_slide_down} style={styles.icon} />
      <Text style={[styles.title, { fontSize: size.fontSize.fontSizeLg }]}>{title}</Text>
    </Pressable>
  )
}

/**
 * The negative `outlineOffset` draws the focus outline inside the row, where a container that
 * clips can't cut it off.
 */
const styles = StyleSheet.create({
  section: {
    minHeight: 52,
    gap: 10,
    paddingHorizontal: 16,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: look.held,
    outlineOffset: -3,
  },
  icon: { width: 24, height: 24 },
  title: { flexShrink: 1, color: look.ink, fontWeight: 'bold', textAlign: 'left' },
})
