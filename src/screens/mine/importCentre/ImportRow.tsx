/*
 * Draws one row of a list of things to import: picture, name, an optional note, a line on its
 * place or progress, and a sign for more. It keeps no state, so the caller decides all that is
 * shown and what a press does. While an import runs, a spinner takes the picture's place, and a
 * download also tints the row as far as it has come.
 */
import {
  ActivityIndicator,
  type GestureResponderEvent,
  Image,
  type ImageSourcePropType,
  StyleSheet,
  Text,
  View,
} from 'react-native'
import { getPublicAssets } from '@/assets'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { color, size } from '@/styles'

export interface ImportRowProps {
  name: string
  /** Where it is, or how far its import is. */
  line: string
  /** What is still to be done with it, or tells it from others of its name. */
  note?: string
  /**
   * Hidden while the row is busy.
   */
  icon: ImageSourcePropType
  /**
   * Changes the look and what screen readers are told. Presses are still passed on.
   */
  isBusy: boolean
  /** Whole percent of a download. */
  fetched?: number
  /**
   * Gets the event, so the caller can tell where the press was.
   */
  onPress: (event: GestureResponderEvent) => void
}

/** Something that can be imported. */
export function ImportRow({ name, line, note, icon, isBusy, fetched, onPress }: ImportRowProps) {
  // The tint comes first, so that the words lie over it. At 40 it covers 40% of the row. Zero
  // still counts as a download, and only undefined leaves the tint out.
  return (
    <ListRow
      aria-label={name}
      aria-description={note}
      aria-busy={isBusy}
      onPress={onPress}
      style={styles.row}
    >
      {fetched !== undefined && <View style={[styles.fetched, { width: `${fetched}%` }]} />}
      {isBusy ? (
        <ActivityIndicator aria-hidden style={styles.icon} />
      ) : (
        <Image source={icon} style={styles.icon} />
      )}
      <View style={styles.words}>
        <Text numberOfLines={1} style={[styles.ink, { fontSize: size.fontSize.fontSizeLg }]}>
          {name}
        </Text>
        {Boolean(note) && (
          <Text numberOfLines={1} style={[styles.ink, { fontSize: size.fontSize.fontSizeSm }]}>
            {note}
          </Text>
        )}
        <Text numberOfLines={1} style={[styles.quiet, { fontSize: size.fontSize.fontSizeSm }]}>
          {line}
        </Text>
      </View>
      <Image source={getPublicAssets().common.icon_more_v} style={styles.small} />
    </ListRow>
  )
}

/**
 * The tint is fixed to `start`, not to the left, so it grows from the right where the layout runs
 * that way. Spinner and picture share one size, which keeps the words from jumping. The zero least
 * width lets long names be cut short.
 */
const styles = StyleSheet.create({
  row: { minHeight: 68, paddingVertical: 8 },
  fetched: {
    position: 'absolute',
    start: 0,
    top: 0,
    bottom: 0,
    opacity: 0.2,
    backgroundColor: color.accent,
  },
  icon: { width: 36, height: 36 },
  small: { width: 24, height: 24 },
  words: { flex: 1, minWidth: 0, gap: 4 },
  ink: { color: look.ink, textAlign: 'left' },
  quiet: { color: look.quiet, textAlign: 'left' },
})
