/*
 * Gathers the measures and the style sheet for lists of pictures with texts. The sizes are
 * exported beside the styles and used within them, so a number changed here moves both.
 */
import { StyleSheet } from 'react-native'
import { letters } from '@/platform/letters'
import { color } from '@/styles'

/** Sizes and styles of lists of pictures with texts, in layout units. */
export const itemWidth = '100%'
/**
 * Of these 140 the padding in `itemViewStyle` takes 15 above and below, which leaves 110 for a
 * picture of `imageHeight` 100.
 */
export const itemHeight = 140
export const imageWidth = 100
export const imageHeight = 100
export const textHeight = 40

/**
 * Font sizes from `letters` are worked out once, when the module is loaded.
 */
export const ListItemStyles = StyleSheet.create({
  haveDataViewStyle: { flex: 1, backgroundColor: color.contentColorWhite },
  noDataViewStyle: { flex: 1, backgroundColor: color.contentColorWhite },
  titleTextStyle: {
    width: itemWidth,
    lineHeight: textHeight,
    fontSize: letters(16),
    paddingLeft: 15,
    textAlign: 'left',
    color: color.font_color_white,
    backgroundColor: color.contentColorWhite,
  },
  itemViewStyle: {
    width: itemWidth,
    height: itemHeight,
    padding: 15,
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: color.contentColorWhite,
  },
  imageStyle: { width: imageWidth, height: imageHeight, backgroundColor: color.image_bg_white },
  restTitleTextStyle: {
    width: itemWidth,
    fontSize: letters(20),
    fontWeight: 'bold',
    paddingLeft: 15,
    textAlign: 'left',
    color: color.font_color_white,
  },
  separateViewStyle: { width: itemWidth, height: 1, backgroundColor: color.item_separate_white },
})
