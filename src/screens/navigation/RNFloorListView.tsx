/*
 * Lists the floors of the building in view as radio buttons over the map. The floors are read from
 * the engine, and read again when its floor listener fires, while the current floor comes in as a
 * prop. A tap switches the engine first and then tells the parent. Position and visibility are
 * local state that other parts of the screen change through the handle behind ref.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react'
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native'
import { OMap } from '@/bridge/EngineBridge'
import { glide } from '@/components/glide'
import { look } from '@/components/look'
import { isAcross, useDevice } from '@/components/useDevice'
import { quietly, useRead } from '@/components/useRead'
import { color, size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { float } from '../map/float'
import { raised } from '../map/MapController'
import { floorOrder } from './floorOrder'
import type { FloorListHandle } from './plannedRoute'

interface FloorListProps {
  ref?: Ref<FloorListHandle>
  /** The floor that the map shows; empty where no building is in view. */
  currentFloorID: string
  /**
   * The list keeps no choice of its own: the marked row moves only when the new floor comes back
   * as currentFloorID.
   */
  changeFloorID(floor: string): void
}

/**
 * Sets the height of a row, the height of the list and the distance to scroll, which have to
 * agree.
 */
const rowHeight = 48
const usual = { isShown: true, isRight: false, isRaised: false, isGuiding: false, immediately: false }

/** The floors of the building in view. A tap shows one of them. */
export function RNFloorListView({ ref, currentFloorID, changeFloorID }: FloorListProps) {
  const device = useDevice()
  const across = isAcross(device)
  // Empty until the first read has ended, and so the list isn't drawn before that.
  const [floors = [], readAgain] = useRead(
    async () => (await OMap.getFloorData()).data.toSorted(floorOrder),
    [],
    quietly("The floors can't be listed"),
  )
  const [state, setState] = useState(usual)
  const list = useRef<ScrollView>(null)
  useImperativeHandle(ref, () => {
    // Merges into the last state, so several calls in a row don't undo each other. immediately
    // falls back to false unless it is given, so one jump doesn't switch off the glide of later
    // changes.
    const set = (changes: Partial<typeof usual>) =>
      setState((last) => ({ ...last, immediately: false, ...changes }))
    return {
      setVisible: (isShown, immediately = false) => set({ isShown, immediately }),
      floatToRight: (isRight) => set({ isRight }),
      changeBottom: (isRaised) => set({ isRaised }),
      setGuiding: (isGuiding) => set({ isGuiding }),
    }
  }, [])
  // False while the floors that were read don't include the current one, for example before those
  // of another building have arrived. The list then stays away instead of showing the wrong
  // floors.
  const isKnown = floors.some(({ id }) => id === currentFloorID)
  // Another building may have a floor of the same name, and a floor may be deleted.
  useEffect(() => {
    const listener = OMap.addFloorHiddenListener(readAgain)
    return () => void OMap.removeFloorHiddenListener(listener ? [listener] : [])
  }, [])

  const rows = across && !GLOBAL.isPad ? 4 : 6
  const place = floors.findIndex(({ id }) => id === currentFloorID)
  useEffect(() => {
    // Brings the current floor to the middle: with 6 rows and place 5, 2.5 rows stay above it, so
    // y is 2.5 × 48 = 120. The ref is empty while no list is drawn.
    list.current?.scrollTo({ y: (place - (rows - 1) / 2) * rowHeight, animated: false })
  }, [place, rows])
  if (!isKnown || (state.isGuiding && across && !GLOBAL.isPad)) return null

  return (
    <View
      role="radiogroup"
      inert={!state.isShown}
      style={[
        float.card,
        styles.list,
        !state.immediately && glide('transform', 'bottom', 'left'),
        {
          left: state.isRight ? device.width - 12 - styles.list.width : 12,
          bottom: (across ? 16 : 80) + (state.isRaised ? raised() : 0),
          maxHeight: rows * rowHeight,
          transform: [{ translateX: state.isShown ? 0 : -200 }],
        },
      ]}
    >
      <ScrollView ref={list} showsVerticalScrollIndicator={false}>
        {floors.map(({ id, name }) => {
          const isCurrent = id === currentFloorID
          return (
            <Pressable
              key={id}
              role="radio"
              aria-checked={isCurrent}
              style={[styles.row, isCurrent && styles.current]}
              onPress={async () => {
                // If the engine rejects the switch, the parent isn't told, and the mark stays on
                // the former floor.
                await OMap.setCurrentFloorID(id)
                changeFloorID(id)
              }}
            >
              <Text
                style={[styles.name, { fontSize: size.fontSize.fontSizeMd }, isCurrent && styles.currentName]}
              >
                {name}
              </Text>
            </Pressable>
          )
        })}
      </ScrollView>
    </View>
  )
}

/**
 * The component also reads the width of list to place it on the right: on a device 800 wide, left
 * becomes 800 − 12 − 52 = 736.
 */
const styles = StyleSheet.create({
  list: { position: 'absolute', width: 52, overflow: 'hidden' },
  row: { height: rowHeight, alignItems: 'center', justifyContent: 'center' },
  name: { color: look.ink, fontWeight: '600' },
  current: { backgroundColor: color.accent },
  currentName: { color: color.white },
})
