/*
 * Shows a list of files under a bar of menus that narrow it down. The full list stays in `data`,
 * and `files` holds what is shown of it. Tapping a tab opens its menu over the list; choosing an
 * entry filters `data` anew and closes the menu. Tapping the dimmed part, the same tab or the back
 * key closes it without changing the files.
 */
import { useEffect, useState } from 'react'
import { Pressable, StyleSheet, Text, View } from 'react-native'
import { EmptyView } from '@/components'
import { RowList } from '@/components/List/RowList'
import { look } from '@/components/look'
import { useBackKey } from '@/components/useBackKey'
import { letters } from '@/platform/letters'
import { color, size } from '@/styles'
import { scaleSize } from '@/utils/screen'
import { filesOfKind } from './filesOfKind'

/**
 * The place of a title in `menuTitle` is also the place of its entries in `menuData`, so both
 * lists need the same order.
 */
export interface FilterListProps<File extends { name: string }> {
  /** None while they are looked for. */
  data?: readonly File[]
  /** Above the kinds and above the patterns. */
  menuTitle: readonly string[]
  /** The kinds of files, and patterns such as "*.tif". */
  menuData: readonly (readonly string[])[]
  /**
   * The file comes wrapped in an object, as `item`, and is the same one that was given in `data`.
   */
  onItemPress: (row: { item: File }) => void
}

/** Files, with two menus that leave only one kind of them. */
export function FilterList<File extends { name: string }>(props: FilterListProps<File>) {
  const { data, menuTitle, menuData, onItemPress } = props
  const [files, setFiles] = useState(data)
  // Place of the open menu, or -1 when both are closed.
  const [open, setOpen] = useState(-1)
  // A new `data` array replaces the shown files and so drops the chosen filter. A caller that
  // built a new array at every render would lose the filter each time.
  useEffect(() => setFiles(data), [data])
  useBackKey(open >= 0, () => setOpen(-1))

  function filter(place: number, entry: string) {
    // Starts from `data` rather than `files`, so a second choice replaces the first instead of
    // narrowing it further. `open` still tells here which menu the entry belongs to, so it is
    // reset afterwards. While `data` is undefined, `files` stays undefined too.
    setFiles(data && filesOfKind(data, open, place, entry))
    setOpen(-1)
  }
  // Shared by the tabs, the menu entries and the file rows; the size passed to `letters` is never
  // below 48.
  const rowHeight = letters(Math.max(48, scaleSize(60)))
  return (
    <View style={styles.list}>
      <View role="tablist" style={[styles.menus, { height: rowHeight }]}>
        {menuTitle.map((title, menu) => (
          <Pressable
            key={title}
            role="tab"
            aria-label={title}
            aria-expanded={menu === open}
            onPress={() => setOpen(menu === open ? -1 : menu)}
            style={styles.menu}
          >
            <Text style={[styles.text, { fontSize: size.fontSize.fontSizeMd }, menu === open && styles.open]}>
              {title} {menu === open ? '▴' : '▾'}
            </Text>
          </Pressable>
        ))}
      </View>
      <View style={styles.list}>
        {files?.length === 0 && <EmptyView />}
        {files && files.length > 0 && (
          <RowList
            data={files}
            rowHeight={rowHeight}
            renderRow={(item) => <Entry title={item.name} onPress={() => onItemPress({ item })} />}
          />
        )}
        {open >= 0 && (
          <Pressable onPress={() => setOpen(-1)} style={styles.dimmed}>
            <View role="menu" style={styles.entries}>
              {menuData[open]?.map((entry, place) => (
                <View key={entry} style={{ height: rowHeight }}>
                  <Entry role="menuitem" title={entry} onPress={() => filter(place, entry)} />
                </View>
              ))}
            </View>
          </Pressable>
        )}
      </View>
    </View>
  )
}

interface EntryProps {
  role?: 'button' | 'menuitem'
  title: string
  onPress: () => void
}

/**
 * Serves both as a file row and as a menu entry. It fills the height of what surrounds it, so it
 * needs a parent of fixed height, and a long name is cut to one line to fit.
 */
const Entry = ({ role = 'button', title, onPress }: EntryProps) => (
  <Pressable
    role={role}
    aria-label={title}
    onPress={onPress}
    style={({ pressed }) => [styles.entry, pressed && styles.held]}
  >
    <Text numberOfLines={1} style={[styles.text, { fontSize: size.fontSize.fontSizeMd }]}>
      {title}
    </Text>
  </Pressable>
)

const styles = StyleSheet.create({
  list: { flex: 1, minHeight: 0, backgroundColor: look.surface },
  menus: { flexDirection: 'row', borderBottomWidth: 2, borderBottomColor: look.line },
  menu: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  text: { color: look.ink, textAlign: 'left' },
  open: { color: color.accent, fontWeight: '600' },
  dimmed: { position: 'absolute', inset: 0, backgroundColor: color.modalBgColor, cursor: 'auto' },
  entries: { backgroundColor: look.surface },
  entry: {
    height: '100%',
    paddingHorizontal: 16,
    justifyContent: 'center',
    borderBottomWidth: 1,
    borderBottomColor: look.line,
  },
  held: { backgroundColor: look.held },
})
