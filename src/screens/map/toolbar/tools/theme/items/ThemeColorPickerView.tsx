/*
 * Edits one colour locally and sends it to the map when a gesture ends. Sliders, wheel and step
 * buttons all go through pass, which updates the display; keep then puts the colour into the list
 * of items, shows that list on the map and stores it in the notes. The notes are what the next
 * keep starts from, and what the page of classes reads when it opens again.
 */
import { useRef, useState } from 'react'
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { ColorWheel } from '@/components/ColorPicker/ColorWheel'
import { look } from '@/components/look'
import { StepButton } from '@/components/Row/StepButton'
import { isAcross, useDevice } from '@/components/useDevice'
import { words } from '@/language'
import { color, size } from '@/styles'
import { colorHex, colorRgba, type Rgb } from '@/utils/dataUtil'
import { ToolbarDispatcher } from '../../../ToolbarDispatcher'
import { itemKinds, itemNotes, showItemsOnMap } from './itemKinds'
import type { ThemeItem } from './themeItems'

const channels = ['r', 'g', 'b'] as const

/**
 * A channel that is left out counts as 0, so an item without a colour starts as black.
 */
interface Props extends Partial<Rgb> {
  data?: readonly ThemeItem[]
  /** The item that gets the colour. */
  selectedIndex?: number
}

/** Sets a colour by its channels or on a wheel. The map shows it once the finger has left. */
export function ThemeColorPickerView({ data = [], selectedIndex = 0, r = 0, g = 0, b = 0 }: Props) {
  // When across, the channel values stand in a row below the wheel; otherwise they form a column
  // beside it.
  const across = isAcross(useDevice())
  const [shown, setShown] = useState<Rgb>({ r, g, b })
  // State set by pass is visible only in the next render, but keep may run in the same event. The
  // ref already holds the new colour by then.
  const latest = useRef(shown)
  // The colour last received through the props. When another one arrives, it replaces the edited
  // colour during rendering; given then equals the props, so this happens once per change.
  const [given, setGiven] = useState(shown)
  if (given.r !== r || given.g !== g || given.b !== b) {
    setGiven({ r, g, b })
    pass({ r, g, b })
  }
  const [isWheel, setWheel] = useState(false)
  const letters = { fontSize: size.fontSize.fontSizeMd }

  function pass(next: Rgb) {
    latest.current = next
    setShown(next)
  }
  // Prefers the items in the notes to the data prop, which may be older than the last colour kept.
  // selectedIndex must lie within the list, as with throws a RangeError otherwise.
  async function keep() {
    const { customModeData = data, customType = '' } = itemNotes()
    const kind = itemKinds[customType]
    const { r, g, b } = latest.current
    const items = customModeData.with(selectedIndex, {
      ...customModeData[selectedIndex]!,
      color: { r, g, b },
    })
    // The notes change only if the engine took the items, so they don't run ahead of the map.
    if (kind && (await showItemsOnMap(kind, items))) ToolbarDispatcher.addData({ customModeData: items })
  }
  // A step out of 0 to 255 is dropped: 255 plus 1 changes nothing. A button has no drag to wait
  // for, so each step is kept at once.
  function step(channel: keyof Rgb, by: number) {
    const value = shown[channel] + by
    if (value < 0 || value > 255) return
    pass({ ...shown, [channel]: value })
    void keep()
  }
  // The same comparison serves both tabs: with isWheel false, the RGB tab, whose opensWheel is
  // false, is the open one.
  const tab = (title: string, opensWheel: boolean) => (
    <Pressable
      role="tab"
      aria-selected={isWheel === opensWheel}
      onPress={() => setWheel(opensWheel)}
      style={[styles.tab, isWheel === opensWheel && styles.open]}
    >
      <Text style={[styles.text, letters, isWheel === opensWheel && styles.openText]}>{title}</Text>
    </Pressable>
  )
  return (
    <View style={styles.view}>
      <View role="tablist" style={styles.tabs}>
        {tab('RGB', false)}
        {tab(words().Map_Main_Menu.COLOR_PICKER, true)}
      </View>
      <ScrollView contentContainerStyle={styles.body}>
        <View style={[styles.swatch, { backgroundColor: colorHex(shown) }]} />
        {isWheel ? (
          <View style={[styles.beside, across && styles.below]}>
            <View onPointerUp={() => void keep()} onKeyUp={() => void keep()}>
              <ColorWheel
                radius={84}
                initialColor={colorHex(shown)}
                onChange={(text) => pass(colorRgba(text) as Rgb)}
              />
            </View>
            <View style={across && styles.row}>
              {channels.map((channel) => (
                <Text key={channel} style={[styles.text, styles.part, letters]}>
                  {`${channel.toUpperCase()}: ${shown[channel]}`}
                </Text>
              ))}
            </View>
          </View>
        ) : (
          channels.map((channel) => (
            <View key={channel} style={styles.channel}>
              <Text style={[styles.text, letters]}>{channel.toUpperCase()}</Text>
              <StepButton direction={-1} isAble={shown[channel] > 0} onPress={() => step(channel, -1)} />
              <input
                type="range"
                min={0}
                max={255}
                aria-label={channel.toUpperCase()}
                value={shown[channel]}
                onChange={({ target }) => pass({ ...latest.current, [channel]: Number(target.value) })}
                onPointerUp={() => void keep()}
                onKeyUp={() => void keep()}
                style={{ flex: 1, minWidth: 0, height: 44 }}
              />
              <StepButton direction={1} isAble={shown[channel] < 255} onPress={() => step(channel, 1)} />
              <Text style={[styles.text, styles.value, letters]}>{shown[channel]}</Text>
            </View>
          ))
        )}
      </ScrollView>
    </View>
  )
}

/**
 * below is laid over beside and changes only its gap and direction, so it has to come later in the
 * style array.
 */
const styles = StyleSheet.create({
  view: { flex: 1, backgroundColor: look.surface },
  tabs: { flexDirection: 'row' },
  tab: { flex: 1, minHeight: 44, alignItems: 'center', justifyContent: 'center', backgroundColor: look.held },
  open: { backgroundColor: color.accent },
  text: { color: look.ink, textAlign: 'center' },
  openText: { color: '#FFFFFF' },
  body: { paddingHorizontal: 12, paddingVertical: 8, gap: 4 },
  swatch: {
    alignSelf: 'center',
    width: '80%',
    height: 36,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: 'rgba(0, 0, 0, 0.25)',
  },
  // The grip may stand half above the wheel.
  beside: { paddingTop: 14, gap: 20, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  below: { gap: 8, flexDirection: 'column' },
  row: { gap: 12, flexDirection: 'row' },
  // As wide as three digits, so that the wheel doesn't move while it turns.
  part: { minWidth: 64, lineHeight: 32, textAlign: 'left' },
  channel: { minHeight: 48, gap: 4, flexDirection: 'row', alignItems: 'center' },
  value: { minWidth: 40 },
})
