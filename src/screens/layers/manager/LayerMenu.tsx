/*
 * Lays out the panel for layer menus: a head with the title and an optional button, and below it a
 * scrolling list of rows. The caller owns the content and opens or closes the panel through the
 * ref, which is passed on to the pop-up view. Rows carry the role menuitem, which is what the
 * handling of the arrow keys looks for, so other children need that role as well to be reached by
 * key.
 */
import type { ReactNode, Ref } from 'react'
import { Image, type ImageSourcePropType, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { PopView, type PopViewHandle } from '@/components'
import { arrowKeys } from '@/components/arrowKeys'
import { look } from '@/components/look'
import { letters } from '@/platform/letters'
import { size } from '@/styles'
import { Toast } from '@/utils/toast'

interface LayerMenuProps {
  ref?: Ref<PopViewHandle>
  /**
   * Also names the list for screen readers, unless an aria-label is given.
   */
  title: string
  'aria-label'?: string
  /** Beside the title. */
  button?: ReactNode
  /** It only says that there is nothing to choose. */
  isEmpty?: boolean
  /**
   * Scrolls under the head, which stays in place.
   */
  children?: ReactNode
}

/** The panel with what can be done with a layer. */
export const LayerMenu = ({ ref, title, button, isEmpty, children, ...props }: LayerMenuProps) => (
  <PopView ref={ref} contentStyle={styles.panel}>
    <View style={styles.head}>
      <Text role="heading" numberOfLines={2} style={styles.name}>
        {title}
      </Text>
      {button}
    </View>
    <ScrollView
      role={isEmpty ? 'group' : 'menu'}
      aria-label={props['aria-label'] ?? title}
      onKeyDown={(event) => arrowKeys(event, '[role="menuitem"]')}
    >
      {children}
    </ScrollView>
  </PopView>
)

interface LayerMenuRowProps {
  title: string
  /**
   * Without a picture the text moves to the start of the row, as no space is kept for it.
   */
  image?: ImageSourcePropType
  /**
   * Not called while a reason is given in missing.
   */
  onPress(): void
  /** Why it can do nothing now. */
  missing?: string
}

/**
 * A row with a reason stays pressable: the tap shows the reason as a toast, and the text stands
 * below the title too. The label holds the title alone, so the reason isn't part of the row's
 * name.
 */
export const LayerMenuRow = ({ title, image, onPress, missing }: LayerMenuRowProps) => (
  <Pressable
    role="menuitem"
    aria-label={title}
    onPress={missing ? () => Toast.show(missing) : onPress}
    style={({ pressed }) => [styles.row, pressed && styles.held]}
  >
    {image && <Image source={image} style={[styles.icon, missing !== undefined && styles.off]} />}
    <View style={styles.title}>
      <Text style={[missing ? styles.quiet : styles.ink, { fontSize: size.fontSize.fontSizeLg }]}>
        {title}
      </Text>
      {missing && <Text style={[styles.quiet, { fontSize: size.fontSize.fontSizeSm }]}>{missing}</Text>}
    </View>
  </Pressable>
)

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', paddingRight: 8 },
  panel: { paddingBottom: 8 },
  name: {
    flex: 1,
    textAlign: 'left',
    paddingTop: 14,
    paddingBottom: 8,
    paddingHorizontal: 20,
    fontSize: letters(17),
    fontWeight: '600',
    color: look.ink,
  },
  row: {
    minHeight: 52,
    paddingVertical: 6,
    paddingHorizontal: 20,
    gap: 16,
    flexDirection: 'row',
    alignItems: 'center',
  },
  held: { backgroundColor: look.held },
  icon: { width: 26, height: 26 },
  off: { opacity: 0.4 },
  title: { flex: 1 },
  ink: { color: look.ink, textAlign: 'left' },
  quiet: { color: look.quiet, textAlign: 'left' },
})
