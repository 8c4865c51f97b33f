/*
 * Draws the classes of a theme as rows with a visibility switch, a colour button, a value field
 * and, where a row has one, a caption field. It holds no state of its own: an edit copies the row,
 * changes one property and hands the copy to the caller with its index. What was typed or switched
 * therefore shows only after the caller passes new rows.
 */
import { Image, Pressable, ScrollView, StyleSheet, Text, TextInput, View } from 'react-native'
import { getToolAssets } from '@/assets'
import { numberKeyboard } from '@/components/Input/numberKeyboard'
import { textAfter } from '@/components/Input/typedNumber'
import { look } from '@/components/look'
import { letters } from '@/platform/letters'

export interface ThemeRow<Item> {
  /**
   * Passed through untouched. Edits change the other properties alone, so the owner of the rows
   * has to write them back to the item.
   */
  item: Item
  visible: boolean
  color: string
  /**
   * Text even when the values are numbers, as it feeds the input field directly.
   */
  value: string
  /** Without one there is no such column. */
  caption?: string
}

interface Props<Item> {
  /**
   * Titles in column order. They serve as React keys, so no two may be equal, and they also label
   * the cells below them: index 0 the switch, 1 the colour, 2 the value, 3 the caption.
   */
  tableHead: readonly string[]
  rows: readonly ThemeRow<Item>[]
  /** The values are numbers. */
  isNumeric?: boolean
  /**
   * An index into `rows`, so it has to be reset when rows are added or removed. Undefined
   * highlights none.
   */
  selected?: number
  selectRow?(index: number): void
  change(index: number, row: ThemeRow<Item>): void
  /**
   * Takes the row first and the index second, the other way round from `change`.
   */
  changeStyle(row: ThemeRow<Item>, index: number): void
}

/** The classes of a theme. */
export function ThemeTable<Item>({ tableHead, rows, isNumeric, selected, ...props }: Props<Item>) {
  // Goes to the field and to `textAfter` alike, so the keyboard and the handling of typed text
  // follow the same choice.
  const keyboardType = isNumeric ? numberKeyboard : undefined
  const { visible, notVisible } = getToolAssets().layer
  return (
    <ScrollView role="table">
      <View role="row" style={styles.row}>
        {tableHead.map((title) => (
          <Text key={title} role="columnheader" style={styles.head}>
            {title}
          </Text>
        ))}
      </View>
      {rows.map((row, index) => (
        <Pressable
          key={index}
          role="row"
          aria-selected={index === selected}
          onPress={() => props.selectRow?.(index)}
          style={[styles.row, index === selected && styles.selected]}
        >
          <Pressable
            role="switch"
            aria-label={tableHead[0]}
            aria-checked={row.visible}
            onPress={() => props.change(index, { ...row, visible: !row.visible })}
            style={styles.cell}
          >
            <Image source={row.visible ? visible : notVisible} style={styles.icon} />
          </Pressable>
          <Pressable
            role="button"
            aria-label={tableHead[1]}
            onPress={() => props.changeStyle(row, index)}
            style={styles.cell}
          >
            <View style={[styles.color, { backgroundColor: row.color }]} />
          </Pressable>
          <TextInput
            aria-label={tableHead[2]}
            keyboardType={keyboardType}
            value={row.value}
            onChangeText={(typed) =>
              props.change(index, { ...row, value: textAfter(row.value, typed, keyboardType) })
            }
            style={styles.text}
          />
          {row.caption !== undefined && (
            <TextInput
              aria-label={tableHead[3]}
              value={row.caption}
              onChangeText={(caption) => props.change(index, { ...row, caption })}
              style={styles.text}
            />
          )}
        </Pressable>
      ))}
    </ScrollView>
  )
}

/**
 * `head`, `cell` and `text` share `flex: 1`, which keeps the titles above their columns. A change
 * to one of them needs the same change in the others.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: 1,
    borderColor: look.line,
  },
  selected: { backgroundColor: look.held },
  head: { flex: 1, padding: 8, color: look.quiet, textAlign: 'center' },
  cell: { flex: 1, minHeight: 48, alignItems: 'center', justifyContent: 'center' },
  icon: { width: 26, height: 26 },
  color: { width: 48, height: 24, borderWidth: 1, borderColor: look.line },
  text: {
    flex: 1,
    minWidth: 0,
    minHeight: 44,
    padding: 8,
    color: look.ink,
    fontSize: letters(16),
    textAlign: 'center',
  },
})
