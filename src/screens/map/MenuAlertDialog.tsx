/*
 * Shows a list of entries in a modal over the map, steered from outside through the ref. A caller
 * names a type, may mark a key and then asks for the menu, which takes its entries from
 * `getEntries` at that moment. Choosing an entry runs its action and changes neither the mark nor
 * the visibility, so both are left to the caller.
 */
import { type Ref, useImperativeHandle, useState } from 'react'
import { Modal, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { arrowKeys } from '@/components/arrowKeys'
import { useBackKey } from '@/components/useBackKey'
import { color, size } from '@/styles'

export interface MenuAlertEntry {
  key: string
  btnTitle: string
  action?(): unknown
}

export interface MenuAlertDialogHandle {
  /** What the menu is for. Without a type it shows nothing. */
  setMenuType(type: string): void
  /** Marks the entry with this key. */
  setSelectedMenu(key: string): void
  setDialogVisible(visible: boolean): void
  /** Asks for the entries and shows them. */
  showMenuDialog(): void
}

interface MenuAlertDialogProps {
  ref?: Ref<MenuAlertDialogHandle>
  getEntries?: () => readonly MenuAlertEntry[]
  /** The device's back key closes it. */
  backHide?: boolean
}

/** A menu over the map. It stays open whatever is chosen; a tap beside it closes it. */
export function MenuAlertDialog({ ref, getEntries, backHide = false }: MenuAlertDialogProps) {
  const [type, setType] = useState('')
  const [selected, setSelected] = useState('')
  const [entries, setEntries] = useState<readonly MenuAlertEntry[]>([])
  const [isWanted, setWanted] = useState(false)
  // Without a dependency list the handle is rebuilt at each render, so `showMenuDialog` calls the
  // `getEntries` of the latest one.
  useImperativeHandle(ref, () => ({
    setMenuType(next) {
      setType(next)
      // A type takes the old mark away, even if it is the same type again, so `setSelectedMenu`
      // has to come after `setMenuType`.
      setSelected('')
    },
    setSelectedMenu: setSelected,
    setDialogVisible: setWanted,
    showMenuDialog() {
      // The entries are a snapshot. `setDialogVisible(true)` shows those of the last call here
      // again, and nothing if there was none.
      setEntries(getEntries?.() ?? [])
      setWanted(true)
    },
  }))
  // The wish outlasts a missing part: `showMenuDialog` with type '' shows nothing but leaves
  // `isWanted` true, so a later `setMenuType('x')` brings the menu up by itself if there are
  // entries.
  const isShown = isWanted && type !== '' && entries.length > 0
  const close = () => setWanted(false)
  useBackKey(isShown && backHide, close)

  return (
    <Modal transparent visible={isShown} animationType="none" onRequestClose={close}>
      <Pressable tabIndex={-1} aria-hidden onPress={close} style={styles.beside} />
      <View style={styles.middle}>
        <ScrollView
          role="radiogroup"
          onKeyDown={(event) => arrowKeys(event, '[role="radio"]')}
          style={styles.box}
          contentContainerStyle={styles.entries}
        >
          {entries.map(({ key, btnTitle, action }) => (
            <Pressable
              key={key}
              role="radio"
              aria-checked={key === selected}
              onPress={() => void action?.()}
              style={({ pressed }) => [styles.entry, (pressed || key === selected) && styles.selected]}
            >
              <Text style={[styles.title, { fontSize: size.fontSize.fontSizeLg }]}>{btnTitle}</Text>
            </Pressable>
          ))}
        </ScrollView>
      </View>
    </Modal>
  )
}

const styles = StyleSheet.create({
  beside: { position: 'absolute', inset: 0, backgroundColor: 'rgba(105, 105, 105, 0.3)' },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', pointerEvents: 'box-none' },
  box: {
    width: 300,
    maxWidth: '90%',
    maxHeight: '90%',
    flexGrow: 0,
    borderRadius: 12,
    backgroundColor: 'rgba(48, 48, 48, 0.85)',
  },
  entries: { gap: 5 },
  entry: { minHeight: 60, padding: 8, alignItems: 'center', justifyContent: 'center', outlineOffset: -3 },
  selected: { backgroundColor: color.accent },
  title: { color: color.white, textAlign: 'center' },
})
