/*
 * Draws the known kinds of places as a wrapping grid and hands the pressed title to the caller,
 * which decides how to search. Titles serve as keys too, so they must differ from each other.
 */
import { StyleSheet, View } from 'react-native'
import { MTBtn } from '@/components'
import { isSmallPhone, useDevice } from '@/components/useDevice'
import { size } from '@/styles'
import { getPoiCategories } from './placeCategories'

/** The kinds of places that can be looked for. */
export function CategoryTiles({ onPress }: { onPress: (title: string) => void }) {
  // A width of 33% puts three tiles in a row on a small phone, and 25% puts four on others.
  const isSmall = isSmallPhone(useDevice())
  return (
    <View style={styles.tiles}>
      {getPoiCategories().map(({ title, icon }) => (
        <MTBtn
          key={title}
          title={title}
          image={icon}
          onPress={() => onPress(title)}
          style={[styles.tile, { width: isSmall ? '33%' : '25%' }]}
          imageStyle={styles.icon}
          textStyle={{ fontSize: size.fontSize.fontSizeXs }}
        />
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', paddingVertical: 8 },
  tile: {
    minHeight: 80,
    paddingVertical: 8,
    paddingHorizontal: 1,
    justifyContent: 'flex-start',
  },
  icon: { width: 40, height: 40 },
})
