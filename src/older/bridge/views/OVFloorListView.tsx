/*
 * Lists floors as radio buttons over the map and asks the `OMap` module to switch when one is
 * tapped. The tap changes no state here: the marked row follows the floor id in the reading. Rows
 * come from a reversed copy, so the data itself keeps its order.
 */
import type { ComponentProps } from 'react'
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { native } from '@/bridge/registry'
import { letters } from '@/platform/letters'
import { overlay } from './overlay'
import { useMapReading } from './useMapReading'

const readFloors = () => native('OMap').getFloorData()

/** The floors of the building in view, the highest first. A tap shows one of them. */
export function OVFloorListView({ style: _style, ...more }: ComponentProps<typeof View>) {
  // Before there is a reading, both defaults apply, and the empty id keeps the list from being
  // drawn. The list is also hidden when no floor is current, even if floors are known.
  const { data = [], currentFloorID = '' } = useMapReading(readFloors) ?? {}
  return (
    <View style={overlay}>
      {currentFloorID !== '' && (
        <View {...more} role="radiogroup" style={styles.list}>
          <ScrollView showsVerticalScrollIndicator={false}>
            {data.toReversed().map(({ id, name }) => {
              const isShown = id === currentFloorID
              return (
                <Pressable
                  key={id}
                  role="radio"
                  aria-checked={isShown}
                  onPress={() => void native('OMap').setCurrentFloorID(id)}
                  style={[styles.row, isShown && styles.shown]}
                >
                  <Text style={[styles.name, isShown && styles.shownName]}>{name}</Text>
                </Pressable>
              )
            })}
          </ScrollView>
        </View>
      )}
    </View>
  )
}

/**
 * Rows are 48 high, so 288 shows six of them and further floors are reached by scrolling.
 */
const styles = StyleSheet.create({
  list: {
    position: 'absolute',
    start: 12,
    bottom: 80,
    width: 52,
    maxHeight: 288,
    borderRadius: 8,
    overflow: 'hidden',
    backgroundColor: '#FFFFFF',
    boxShadow: '0 1px 4px rgba(0, 0, 0, 0.4)',
  },
  row: { height: 48, alignItems: 'center', justifyContent: 'center', outlineOffset: -3 },
  shown: { backgroundColor: '#1F5FD0' },
  name: { fontSize: letters(16), fontWeight: '600', color: '#1B2430' },
  shownName: { color: '#FFFFFF' },
})
