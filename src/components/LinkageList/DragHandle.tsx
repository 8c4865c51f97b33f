import { type KeyboardEvent, useMemo, useRef } from 'react'
import { Image, PanResponder, StyleSheet, View } from 'react-native'
import { getPublicAssets } from '@/assets'
import { look } from '../look'

/**
 * Stands between two columns. `onDrag` moves it so far to the right, in layout units, and answers how far it came: held up
 * at an end, it waits for the finger to return.
 */
export function DragHandle({ onDrag }: { onDrag: (distance: number) => number }) {
  const latest = useRef(onDrag)
  latest.current = onDrag
  const { panHandlers } = useMemo(() => {
    let done = 0
    const follow = (dx: number) => {
      done += latest.current(dx - done)
    }
    return PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      onMoveShouldSetPanResponder: () => true,
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant: () => {
        done = 0
      },
      onPanResponderMove: (_, { dx }) => follow(dx),
    })
  }, [])
  function answerKey(event: KeyboardEvent) {
    const distance = { ArrowLeft: -24, ArrowRight: 24 }[event.key]
    if (!distance) return
    event.preventDefault()
    onDrag(distance)
  }
  return (
    <View role="separator" aria-orientation="vertical" tabIndex={0} onKeyDown={answerKey} style={styles.bar}>
      <Image source={getPublicAssets().common.icon_drag} style={styles.icon} />
      <View {...panHandlers} style={styles.touch} />
    </View>
  )
}

const styles = StyleSheet.create({
  bar: { width: 16, zIndex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: look.line },
  icon: { width: 28, height: 28, transform: [{ rotate: '90deg' }] },
  // A finger needs more than the bar shows.
  touch: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: -14,
    right: -14,
    touchAction: 'none',
    cursor: 'col-resize',
  },
})
