/*
 * Lays out colours as a scrolling grid of square buttons and frames the one in use. It keeps no
 * choice of its own: a press hands the item to `itemAction`, and the frame moves once the parent
 * passes another `chosen`.
 */
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { look } from '@/components/look'
import { isAcross, useDevice } from '@/components/useDevice'
import { words } from '@/language'
import { color, size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import type { ColorItem } from './FunctionModule'

interface Props {
  /**
   * An item is either the colour itself as a string or an object that has it as `key`.
   */
  data: readonly ColorItem[]
  /** The colour in use, which is framed. */
  chosen?: string
  /**
   * Gets the item just as it stands in `data`, not the key drawn from it.
   */
  itemAction?(color: ColorItem): void
}

/** Colours to choose from, as large as a finger in a glove. */
export function ColorTable({ data, chosen = '', itemAction }: Props) {
  const across = isAcross(useDevice())
  // Sets the width of a cell, and with it the height, as cells are square: six in a row take
  // 16.67% each.
  const perRow = across ? 4 : GLOBAL.isPad ? 8 : 6
  return (
    <ScrollView style={styles.table} contentContainerStyle={styles.colors}>
      {data.map((item, place) => {
        const key = typeof item === 'string' ? item : item.key
        // The key "NULL" stands for no colour and is the one entry with a visible text; the others
        // are read out by their key.
        const text = key === 'NULL' ? words().Map_Layer.LAYER_NONE : ''
        // Case is left aside, so "#ff0000" finds "#FF0000".
        const isChosen = key.toUpperCase() === chosen.toUpperCase()
        // Cells are keyed by place, so a colour may occur twice in `data`.
        return (
          <View key={place} style={[styles.cell, isChosen && styles.chosen, { width: `${100 / perRow}%` }]}>
            <Pressable
              role="button"
              aria-label={text || key}
              aria-pressed={isChosen}
              onPress={() => itemAction?.(item)}
              style={({ pressed }) => [styles.swatch, { backgroundColor: key }, pressed && styles.held]}
            >
              <Text style={[styles.text, { fontSize: size.fontSize.fontSizeMd }]}>{text}</Text>
            </Pressable>
          </View>
        )
      })}
    </ScrollView>
  )
}

/**
 * Each cell has a border of the same width, transparent until chosen, so the frame doesn't shift
 * or shrink the swatch.
 */
const styles = StyleSheet.create({
  table: { flex: 1, backgroundColor: look.surface },
  colors: { flexDirection: 'row', flexWrap: 'wrap', padding: 4 },
  cell: { aspectRatio: 1, padding: 3, borderWidth: 3, borderColor: 'transparent', borderRadius: 12 },
  chosen: { borderColor: color.accent },
  swatch: {
    flex: 1,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: 'rgba(0, 0, 0, 0.25)',
    alignItems: 'center',
    justifyContent: 'center',
  },
  held: { opacity: 0.6 },
  text: { color: '#000000' },
})
