/*
 * Draws a pressable row with a picture, a title and optional parts under the title and at the end.
 * The picture's address is first resolved by useWay, and until there is one, or if there is none,
 * a themed drawing takes its place.
 */
import type { ReactNode } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getThemeAssets } from '@/assets'
import { breakable } from '@/components/breakable'
import { look } from '@/components/look'
import { isSmallPhone, useDevice } from '@/components/useDevice'
import { quietly, useRead } from '@/components/useRead'
import { wayTo } from '@/platform/wayTo'
import { size } from '@/styles'

interface PictureRowProps {
  title: string
  /** Address of the picture. */
  picture?: string
  onPress: () => void
  /** Under the title. */
  detail?: ReactNode
  /** At the end of the row. */
  children?: ReactNode
}

/** The address by which our page gets a picture: one of another server may need the session that we have there. */
function useWay(picture?: string): string | undefined {
  // Read again whenever `picture` changes.
  const [way] = useRead(
    async () => {
      // Relative addresses are resolved against the page's own, so they pass this test as well. A
      // missing or empty one, or one that can't be parsed, gives undefined and thereby the
      // drawing.
      if (!picture || !URL.canParse(picture, location.href)) return undefined
      const address = new URL(picture, location.href)
      // Only a URL in the answer replaces the address; with any other answer the picture's own is
      // used.
      const found = await wayTo(address, true)
      return String(found instanceof URL ? found : address)
    },
    [picture],
    quietly('A picture has no address'),
  )
  return way
}

/**
 * Matches positions, not characters, so nothing of the title is lost: "road_map-v2.1" parts into
 * "road", "_map-", "v2." and "1".
 */
const atSigns = /(?=_)|(?<=[.@-])/

/** Something that others show as well: its picture and its name. */
export function PictureRow({ title, picture, onPress, detail, children }: PictureRowProps) {
  const uri = useWay(picture)
  // Small phones get 56 by 42 instead of 96 by 72, the same 4:3 shape.
  const isNarrow = isSmallPhone(useDevice())
  return (
    <View style={styles.row}>
      <Pressable
        role="button"
        aria-label={title}
        onPress={onPress}
        style={({ pressed }) => [styles.main, pressed && styles.held]}
      >
        <Image
          source={uri ? { uri } : getThemeAssets().mine.my_map}
          resizeMode={uri ? 'cover' : 'center'}
          style={[styles.picture, isNarrow && styles.small]}
        />
        <View style={styles.words}>
          <Text numberOfLines={3} style={[styles.title, { fontSize: size.fontSize.fontSizeLg }]}>
            {breakable(title, atSigns)}
          </Text>
          {detail}
        </View>
      </Pressable>
      {children}
    </View>
  )
}

/**
 * `minWidth: 0` lets the pressable part and its words shrink below the width of a long title, so
 * that what stands at the end of the row isn't pushed out.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', borderBottomWidth: 1, borderBottomColor: look.line },
  main: {
    flex: 1,
    minWidth: 0,
    gap: 12,
    paddingVertical: 10,
    paddingHorizontal: 12,
    flexDirection: 'row',
    alignItems: 'center',
    outlineOffset: -3,
  },
  held: { backgroundColor: look.held },
  picture: { width: 96, height: 72, borderRadius: 6, backgroundColor: look.held },
  small: { width: 56, height: 42 },
  words: { flex: 1, minWidth: 0, gap: 4 },
  title: { color: look.ink, textAlign: 'left', overflowWrap: 'anywhere' } as object,
})
