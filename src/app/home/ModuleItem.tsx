/*
 * Draws one tile as a card that grows while a finger holds it and shrinks back a little later. The
 * pressable area around the card has the tile's size plus the gap from the start, so the card
 * grows into that room without pushing its neighbours. Whether the tile is held is the only state
 * kept here; size, marks and download come in as props. The picture and the star take their sizes
 * from TileSizes, not from the width and height given.
 */
import { useEffect, useRef, useState } from 'react'
import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { glide } from '@/components/glide'
import type { Download } from '@/store'
import { color, size } from '@/styles'
import { fixedSize } from '@/utils/screen'
import type { Chunk } from '../mapModules/Chunk'
import { TileSizes } from './TileSizes'

export interface ModuleItemProps {
  item: Chunk
  /**
   * Width and height are those of the card at rest, without the gap; the tile takes up the gap in
   * addition.
   */
  width: number
  height: number
  gap: number
  /** The module that everybody should see first. */
  isStar: boolean
  isNew: boolean
  /** Its sample data, while they are fetched. */
  download?: Download
  onPress(): void
}

/** How long a tile stays grown after the finger has gone. */
const lingering = 500

/** One tile of Home. */
export function ModuleItem({ item, width, height, gap, isStar, isNew, download, onPress }: ModuleItemProps) {
  // Stays true for the lingering time after the release, so it doesn't tell whether a finger is on
  // the tile right now.
  const [isHeld, setHeld] = useState(false)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  // A tile can go while it still lingers; clearing the timer keeps it from setting state after
  // that.
  useEffect(() => () => clearTimeout(timer.current), [])

  // A held card fills its area exactly: at width 100 and gap 20 it goes from 100 to 120, which is
  // what the area measures.
  const growth = isHeld ? gap : 0
  const picture = TileSizes.getImageSize()
  // On a phone that lies across the tiles are small, and no word of a title may be torn.
  const beside = Math.min(12, width / 16)
  // Narrow tiles get smaller letters: a width of 77 allows 10 at most, while wide tiles stop at
  // the usual large size.
  const fontSize = Math.min(size.fontSize.fontSizeLg, width / 7.7)
  const star = TileSizes.getStarImageSize()
  return (
    <Pressable
      role="button"
      aria-label={item.title}
      onPress={onPress}
      onPressIn={() => {
        // Without this, a second press within the lingering time would see the card shrink under
        // the finger when the first timer fires.
        clearTimeout(timer.current)
        setHeld(true)
      }}
      onPressOut={() => {
        timer.current = setTimeout(() => setHeld(false), lingering)
      }}
      style={[styles.area, { width: width + gap, height: height + gap }]}
    >
      <View
        style={[
          styles.card,
          glide('width', 'height'),
          { width: width + growth, height: height + growth, borderWidth: isHeld ? 2 : 0 },
          isStar && styles.star,
        ]}
      >
        <Image
          source={item.moduleImage}
          resizeMode="contain"
          style={{ width: picture, height: picture, marginTop: fixedSize(25) }}
        />
        <Text numberOfLines={2} style={[styles.title, { left: beside, right: beside, fontSize }]}>
          {item.title}
        </Text>
        {isNew && <View style={styles.dot} />}
        {isStar && (
          <Image
            source={getPublicAssets().common.icon_star}
            style={[styles.mark, { width: star, height: star }]}
          />
        )}
        {download && (
          <View
            role="progressbar"
            aria-label={item.title}
            aria-valuenow={download.progress}
            // On a slow network the first percent takes a while.
            style={[styles.progress, { width: `${Math.max(8, download.progress)}%` }]}
          />
        )}
      </View>
    </Pressable>
  )
}

const styles = StyleSheet.create({
  area: { alignItems: 'center', justifyContent: 'center' },
  card: {
    alignItems: 'center',
    borderRadius: 16,
    borderColor: color.switch,
    backgroundColor: color.itemColorGray2,
    backgroundImage: 'linear-gradient(160deg, rgba(255, 255, 255, 0.7), rgba(255, 255, 255, 0))',
    overflow: 'hidden',
  },
  star: {
    backgroundColor: color.itemColorGray3,
    backgroundImage: 'linear-gradient(110deg, rgba(190, 222, 255, 0.9), rgba(226, 244, 238, 0.7))',
  },
  title: { position: 'absolute', bottom: 8, color: '#5E5E5E', textAlign: 'left' },
  dot: {
    position: 'absolute',
    top: 16,
    left: 20,
    width: 12,
    height: 12,
    borderRadius: 6,
    backgroundColor: 'red',
  },
  mark: { position: 'absolute', top: 14, right: 14 },
  progress: {
    position: 'absolute',
    left: 0,
    bottom: 0,
    height: 5,
    borderRadius: 5,
    backgroundColor: '#4680DF',
  },
})
