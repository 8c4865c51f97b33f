/*
 * Shows a column of buttons that decide what a tap on the map stands for during a network
 * analysis. A choice is kept twice: in the component's state, which marks the button, and in
 * `GLOBAL.TouchType`, which code outside the component can read.
 */
import { useState } from 'react'
import { Pressable, StyleSheet, Text, View } from 'react-native'
import { look } from '@/components/look'
import { ConstToolType } from '@/constants/ConstToolType'
import { TouchType } from '@/constants/TouchType'
import type { LanguagePack } from '@/language'
import { words } from '@/language'
import { color, size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { scaleSize } from '@/utils/screen'
import { AnalystTools } from './AnalystTools'

/**
 * The label is a key and not a text, so the words are looked up while rendering and follow the
 * language.
 */
type Mode = [label: keyof LanguagePack['Analyst_Labels'], touch: TouchType]

/** What the next tap on the map can place, by the analysis. */
const modes: Record<string, Mode[]> = {
  [ConstToolType.MAP_ANALYSIS_OPTIMAL_PATH]: [
    ['SET_START_STATION', TouchType.SET_START_STATION],
    ['MIDDLE_STATIONS', TouchType.MIDDLE_STATIONS],
    ['ADD_BARRIER_NODES', TouchType.ADD_BARRIER_NODES],
    ['SET_END_STATION', TouchType.SET_END_STATION],
  ],
  [ConstToolType.MAP_ANALYSIS_CONNECTIVITY_ANALYSIS]: [
    ['SET_AS_START_STATION', TouchType.SET_AS_START_STATION],
    ['SET_AS_END_STATION', TouchType.SET_AS_END_STATION],
  ],
  [ConstToolType.MAP_ANALYSIS_FIND_TSP_PATH]: [
    ['ADD_STATIONS', TouchType.ADD_STATIONS],
    ['ADD_BARRIER_NODES', TouchType.ADD_BARRIER_NODES],
  ],
}

/** Beside the map while a network analysis takes its places from there. */
export function AnalystMapButtons({ type }: { type: string | number }) {
  // Undefined until the first press, so no button is marked at first; `GLOBAL.TouchType` isn't
  // consulted.
  const [selected, setSelected] = useState<TouchType>()
  const { Analyst_Labels } = words()

  // Leaves the chosen mode as it is, so the marked button stays marked after clearing.
  function clear() {
    void AnalystTools.clear(type)
    GLOBAL.bubblePane?.clear()
  }
  // Both are needed: the state renders the mark anew, which an assignment to `GLOBAL` wouldn't do.
  function choose(touch: TouchType) {
    setSelected(touch)
    GLOBAL.TouchType = touch
  }
  // Without `isSelected`, as for the clear button, `aria-pressed` stays undefined and the button
  // isn't announced as a toggle. The title is the React key, so labels in a column must differ.
  const button = (title: string, onPress: () => void, isSelected?: boolean) => (
    <Pressable
      key={title}
      role="button"
      aria-pressed={isSelected}
      onPress={onPress}
      style={[styles.button, isSelected && styles.selected]}
    >
      <Text
        numberOfLines={2}
        style={[styles.text, { fontSize: size.fontSize.fontSizeSm }, isSelected && styles.highlight]}
      >
        {title}
      </Text>
    </Pressable>
  )
  // A type without an entry in `modes` gets the clear button alone.
  return (
    <View style={[styles.column, { right: scaleSize(30), bottom: scaleSize(135) }]}>
      {modes[type]?.map(([label, touch]) =>
        button(Analyst_Labels[label], () => choose(touch), touch === selected),
      )}
      {button(Analyst_Labels.CLEAR, clear)}
    </View>
  )
}

const styles = StyleSheet.create({
  column: { position: 'absolute', width: 128, gap: 10 },
  button: {
    minHeight: 44,
    paddingHorizontal: 8,
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: 8,
    borderColor: look.line,
    backgroundColor: look.surface,
  },
  selected: { borderColor: color.accent },
  text: { color: look.ink, textAlign: 'center' },
  highlight: { color: color.accent },
})
