/*
 * Lets the user edit the classes of a thematic layer in a local list, which reaches the map only
 * through preview or confirm. The list comes from the notes in ToolbarDispatcher if they hold one,
 * else from the engine, so edits outlive a visit to the map or the colour picker. Preview keeps
 * the notes, confirm and giveUp end them, and giveUp also puts back the map from mapXml.
 */
import { useEffect } from 'react'
import { Pressable, StyleSheet, Text, View } from 'react-native'
import { OMap } from '@/bridge/EngineBridge'
import { Button, CheckBox, Container } from '@/components'
import { RowList } from '@/components/List/RowList'
import { look } from '@/components/look'
import { ListRow } from '@/components/Row/ListRow'
import { useBackKey } from '@/components/useBackKey'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { openMapTool } from '@/screens/layers/openMapTool'
import { size } from '@/styles'
import { colorHex } from '@/utils/dataUtil'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { ToolbarDispatcher } from '../../../ToolbarDispatcher'
import { BoundField } from './BoundField'
import { itemKinds, itemNotes, readItems, showItemsOnMap } from './itemKinds'
import { RangeCount } from './RangeCount'
import { decimalsOf, isRange, moveBound, spreadRanges, type ThemeItem } from './themeItems'

/**
 * RowList is told this height and the row style sets it; the two have to agree.
 */
const rowHeight = letters(60)

/** The classes of the current thematic layer: their bounds, their colours, and whether they are drawn. */
export function CustomModePage({ type = itemNotes().customType ?? '' }: { type?: string }) {
  // Undefined for a code that itemKinds doesn't list. The page then has no title, nothing is read
  // from the engine, and preview and confirm do nothing.
  const kind = itemKinds[type]
  const [items = [], , setItems] = useRead<readonly ThemeItem[]>(
    async () => itemNotes().customModeData ?? (kind ? readItems(kind) : []),
    [kind],
  )
  // Counterpart of existFullMap in leave.
  useEffect(() => GLOBAL.toolBox?.showFullMap(), [])

  const { Map_Main_Menu, Map_Settings, Prompt } = words()
  const hasRanges = items.some(isRange)
  // Taken over all items, so that the end of one range and the start of the next are rounded
  // alike.
  const decimals = decimalsOf(items)

  // A text that moveBound refuses leaves the items as they were. The message depends on the
  // decimals: with none in use, a whole number is asked for.
  function moveEnd(place: number, text: string) {
    const next = moveBound(items, place, text)
    if (next) setItems(next)
    else Toast.show(decimals > 0 ? Prompt.ERROR_INFO_NOT_A_NUMBER : Prompt.ONLY_INTEGER)
  }
  function spread(count: string) {
    const next = spreadRanges(items, count)
    if (next) setItems(next)
    else Toast.show(Prompt.ONLY_INTEGER_GREATER_THAN_2)
  }
  // Handed over whenever the user goes to the map or the colour picker, so that the page can be
  // built again from the items as they stand in this render.
  const notes = { customType: type, customModeData: items }

  // The notes are stored only after the engine has taken the items. If it refuses, the user stays
  // on the page with the edits intact.
  async function preview() {
    if (!kind || !(await showItemsOnMap(kind, items))) return
    ToolbarDispatcher.addData(notes)
    GLOBAL.PreviewHeader?.setVisible(true)
    NavigationService.navigate('MapView')
  }
  async function confirm() {
    if (!kind || !(await showItemsOnMap(kind, items))) return
    ToolbarDispatcher.setData()
    leave()
  }
  // Earlier previews have already changed the map, so it is loaded again from its XML. That XML
  // lies in the notes and must be read before setData replaces them.
  async function giveUp() {
    await OMap.mapFromXml(itemNotes().mapXml)
    ToolbarDispatcher.setData()
    leave()
  }
  function leave() {
    GLOBAL.toolBox?.existFullMap()
    NavigationService.navigate('MapView')
  }
  // The back key discards the edits, just like the arrow in the header.
  useBackKey(true, () => void giveUp())

  return (
    <Container
      headerProps={{
        title: kind && Map_Main_Menu[kind.title],
        headerOnTop: true,
        backAction: () => void giveUp(),
      }}
    >
      {hasRanges && <RangeCount count={items.length} onEnter={spread} />}
      <RowList
        data={items}
        rowHeight={rowHeight}
        style={styles.list}
        renderRow={(item, place) => {
          // Names the check box and the colour button for screen readers; an item without a
          // caption goes by its title.
          const name = item.caption ?? item.title ?? ''
          return (
            <ListRow style={styles.row}>
              <CheckBox
                aria-label={name}
                checked={item.visible}
                onChange={(visible) => setItems(items.with(place, { ...item, visible }))}
              />
              {isRange(item) ? (
                <BoundField item={item} decimals={decimals} onEnter={(text) => moveEnd(place, text)} />
              ) : (
                <Text numberOfLines={2} style={[styles.text, { fontSize: size.fontSize.fontSizeMd }]}>
                  {item.title}
                </Text>
              )}
              <Pressable
                role="button"
                aria-label={`${Map_Main_Menu.STYLE_COLOR} ${name}`}
                onPress={() =>
                  void openMapTool(
                    'MAP_COLOR_PICKER',
                    { ...notes, mapXml: itemNotes().mapXml, index: place },
                    { containerType: 'colorPicker', isFullScreen: false },
                  )
                }
                style={({ pressed }) => [
                  styles.swatch,
                  { backgroundColor: colorHex(item.color) },
                  pressed && styles.held,
                ]}
              />
            </ListRow>
          )
        }}
      />
      <View role="toolbar" style={styles.buttons}>
        <Button
          type="GRAY"
          title={Map_Main_Menu.PREVIEW}
          onPress={() => void preview()}
          style={styles.button}
        />
        <Button title={Map_Settings.CONFIRM} onPress={() => void confirm()} style={styles.button} />
      </View>
    </Container>
  )
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  row: { height: rowHeight, gap: 8 },
  text: { flex: 1, color: look.ink, textAlign: 'left' },
  swatch: {
    width: 64,
    height: 40,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: 'rgba(0, 0, 0, 0.25)',
  },
  held: { opacity: 0.6 },
  buttons: { gap: 16, padding: 12, flexDirection: 'row', borderTopWidth: 1, borderColor: look.line },
  button: { flex: 1 },
})
