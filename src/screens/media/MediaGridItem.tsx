/*
 * Draws the square cells of a grid of media files, and the cell that leads to adding more. A cell
 * keeps no state of its own: the page says whether files are being deleted and acts on every
 * press. What the cell finds out itself is whether its file still exists, and it shows a note in
 * place of the thumbnail if not. Such a file can still be pressed and removed like the others.
 */
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { picture } from '@/assets/picture'
import { Thumbnail } from '@/components/ImagePicker/Thumbnail'
import { look } from '@/components/look'
import { useFileAddress } from '@/components/useFileAddress'
import { words } from '@/language'
import { lastName } from '@/platform/files/path'
import { letters } from '@/platform/letters'

export interface DisplayItem {
  uri: string
  type: 'video' | 'photo' | ''
  /** Seconds, of a film. */
  duration?: number
}

interface MediaGridItemProps {
  item: DisplayItem
  /**
   * Width and height of the square, worked out by the page from its own width.
   */
  edge: number
  /** Shows how to remove it. */
  isDeleting: boolean
  onPress(): void
  /**
   * Comes after half a second of holding; the page then turns on deleting for all its cells.
   */
  onLongPress(): void
  onDelete(): void
}

/** A photo or film of an object; one that has gone says so. */
export function MediaGridItem({
  item,
  edge,
  isDeleting,
  onPress,
  onLongPress,
  onDelete,
}: MediaGridItemProps) {
  const { uri, type, duration } = item
  const { isMissing } = useFileAddress(uri)
  const { Prompt, Application } = words()
  // Also part of the label of the delete button, so that a screen reader can tell the buttons of
  // several cells apart.
  const name = lastName(uri)
  // The veil comes after the picture and so lies over it, but lets touches through: only the cross
  // on it reacts, and a press beside it still opens the file. The cross stands outside the
  // picture's own button, so removing a file doesn't open it as well.
  return (
    <View style={[styles.cell, { width: edge, height: edge }]}>
      <Pressable
        role="button"
        aria-label={name}
        delayLongPress={500}
        onPress={onPress}
        onLongPress={onLongPress}
        style={({ pressed }) => [styles.picture, pressed && styles.pressed]}
      >
        {isMissing ? (
          <View style={[styles.gone, { height: edge }]}>
            <Image source={picture('image-outline grey')} style={styles.icon} />
            <Text style={styles.reason}>{Application.FILE_GONE}</Text>
          </View>
        ) : (
          <Thumbnail
            item={{ filename: name, uri, type, playableDuration: duration }}
            edge={edge}
            withDuration
          />
        )}
      </Pressable>
      {isDeleting && (
        <View style={styles.veil}>
          <Pressable
            role="button"
            aria-label={`${Prompt.DELETE} ${name}`}
            onPress={onDelete}
            style={styles.remove}
          >
            <Image source={picture('close-circle red')} style={styles.icon} />
          </Pressable>
        </View>
      )}
    </View>
  )
}

/** Leads to more files. */
export const AddCell = ({ edge, onPress }: { edge: number; onPress: () => void }) => (
  <Pressable
    role="button"
    aria-label={words().Application.ADD_FILES}
    onPress={onPress}
    style={({ pressed }) => [
      styles.cell,
      styles.add,
      { width: edge, height: edge },
      pressed && styles.pressed,
    ]}
  >
    <Image source={picture('plus grey')} style={styles.plus} />
  </Pressable>
)

/**
 * The cross is drawn 28 wide within a target of 44, which leaves 8 on each side for the finger.
 * `cell` cuts off what reaches over its edge, so thumbnails get the round corners too.
 */
const styles = StyleSheet.create({
  cell: { borderRadius: 8, overflow: 'hidden' },
  picture: { flex: 1 },
  pressed: { opacity: 0.7 },
  gone: { padding: 8, gap: 6, alignItems: 'center', justifyContent: 'center', backgroundColor: look.held },
  reason: { fontSize: letters(13), textAlign: 'center', color: look.quiet },
  veil: {
    position: 'absolute',
    inset: 0,
    backgroundColor: 'rgba(255, 255, 255, 0.5)',
    pointerEvents: 'box-none',
  },
  remove: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
  },
  icon: { width: 28, height: 28 },
  add: { alignItems: 'center', justifyContent: 'center', borderWidth: 1, borderColor: look.line },
  plus: { width: 36, height: 36 },
})
