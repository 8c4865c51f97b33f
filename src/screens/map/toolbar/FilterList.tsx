/*
 * Shows files in a list below two menus that narrow it down. A tap on a title opens its menu over
 * the list, and a tap on an entry goes to `filter`, which picks the files to show from `data` and
 * closes the menu. New `data` brings back the whole list.
 */
import { useState } from 'react'
import { Pressable, StyleSheet, Text, View } from 'react-native'
import { RowList } from '@/components'
import { look } from '@/components/look'
import { color, size } from '@/styles'

interface FileRecord {
  name: string
}

/**
 * The type of the files is kept, so whoever handles a tap gets the full record and not just its
 * name.
 */
export interface FilterListProps<File extends FileRecord> {
  data: readonly File[]
  /** Titles of the two filters. */
  menuTitle: readonly [string, string]
  /** Kinds of files, in the order of `kinds`, and patterns such as "*.shp". */
  menuData: readonly [readonly string[], readonly string[]]
  /**
   * The file comes wrapped in an object, as `item`.
   */
  onItemPress(tap: { item: File }): void
}

/** File endings of each kind. */
const kinds: readonly (readonly string[])[] = [
  ['shp', 'prj', 'mif', 'tab', 'tif', 'img', 'sit', 'xml'],
  ['shp', 'prj'],
  ['mif'],
  ['tab'],
  ['tif', 'img', 'sit'],
  ['xml'],
]

/**
 * Shared by the titles, the rows and the top of the open menu, which therefore begins right below
 * the titles.
 */
const rowHeight = 60

/** Files, with two menus that leave out what isn't wanted. */
export function FilterList<File extends FileRecord>(props: FilterListProps<File>) {
  const { data, menuTitle, menuData } = props
  // Remembers which array `shown` was made from, to notice when the parent passes another.
  const [given, setGiven] = useState(data)
  const [shown, setShown] = useState(data)
  // Which menu is open: 0 for kinds, 1 for patterns, undefined for none.
  const [menu, setMenu] = useState<0 | 1 | undefined>()
  // Setting state while drawing makes React start over before the old files appear. The comparison
  // is by identity: a parent that builds a new array at each drawing undoes the filter each time.
  if (given !== data) {
    setGiven(data)
    setShown(data)
  }

  // Runs only from an entry of the open menu, so `menu` is 0 or 1 here and `place` counts within
  // that menu.
  function filter(place: number) {
    // The first menu must not have more entries than `kinds`. Place 1 there gives shp and prj;
    // "*.shp" in the second menu gives just shp.
    const endings = menu === 0 ? kinds[place]! : [menuData[1][place]!.replace(/^\*\./, '')]
    // It starts from `data` and not from `shown`, so a choice replaces the one before, whichever
    // menu that came from.
    setShown(data.filter(({ name }) => endings.some((ending) => name.endsWith(ending))))
    setMenu(undefined)
  }
  // Serves files and menu entries alike. Files are keyed by place, since names may repeat; menu
  // entries by their text, which must be unique within a menu.
  const row = (text: string, key: string | number, onPress: () => void) => (
    <Pressable
      key={key}
      role="button"
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.held]}
    >
      <Text numberOfLines={1} style={[styles.text, { fontSize: size.fontSize.fontSizeMd }]}>
        {text}
      </Text>
    </Pressable>
  )
  // The menu is drawn last and so lies over the files. Its backdrop is a button as well: a tap
  // beside the entries closes it and leaves the list as it was.
  return (
    <View style={styles.list}>
      <View style={styles.titles}>
        {([0, 1] as const).map((place) => (
          <Pressable
            key={place}
            role="button"
            aria-expanded={menu === place}
            onPress={() => setMenu(menu === place ? undefined : place)}
            style={styles.title}
          >
            <Text
              style={[styles.text, { fontSize: size.fontSize.fontSizeMd }, menu === place && styles.open]}
            >
              {menuTitle[place]}
            </Text>
          </Pressable>
        ))}
      </View>
      <RowList
        data={shown}
        rowHeight={rowHeight}
        renderRow={(item, place) => row(item.name, place, () => props.onItemPress({ item }))}
        style={styles.files}
      />
      {menu !== undefined && (
        <Pressable aria-hidden tabIndex={-1} onPress={() => setMenu(undefined)} style={styles.menu}>
          {menuData[menu].map((text, place) => row(text, text, () => filter(place)))}
        </Pressable>
      )}
    </View>
  )
}

/**
 * Rows have a background of their own, or the menu's dark backdrop would show through its entries.
 */
const styles = StyleSheet.create({
  list: { flex: 1, backgroundColor: look.surface },
  titles: { height: rowHeight, flexDirection: 'row', borderBottomWidth: 2, borderColor: look.line },
  title: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  open: { color: color.blue1 },
  files: { flex: 1 },
  row: {
    height: rowHeight,
    paddingHorizontal: 24,
    justifyContent: 'center',
    borderBottomWidth: 1,
    borderColor: look.line,
    backgroundColor: look.surface,
  },
  held: { backgroundColor: look.held },
  text: { color: look.ink },
  menu: { position: 'absolute', inset: 0, top: rowHeight, backgroundColor: 'rgba(0, 0, 0, 0.3)' },
})
