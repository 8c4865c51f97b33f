/*
 * Lays a layer over its parent that takes drags and hands each move and each end to its callbacks.
 * The responder is made once and reaches the props of the latest render through a ref, while the
 * side of the drag is state and moves the knob of the optional bar.
 */
import { type ReactNode, useMemo, useRef, useState } from 'react'
import {
  type GestureResponderEvent,
  PanResponder,
  type PanResponderGestureState,
  StyleSheet,
  View,
} from 'react-native'
import { color } from '@/styles'
import { scaleSize } from '@/utils/screen'

type PanAnswer = (event: GestureResponderEvent, gesture: PanResponderGestureState) => void

export interface PanResponderViewProps {
  /** A knob at the top leans to the side that the finger drags to. */
  withTopBar?: boolean
  onHandleMove?: PanAnswer
  onHandleMoveEnd?: PanAnswer
  children?: ReactNode
}

/** So far, in layout units, a finger may stray before the knob leans. */
const STRAY = 10

/** Covers its parent and reports every drag. */
export function PanResponderView(props: PanResponderViewProps) {
  // -1, 0 or 1, which puts the knob at 4, 50 or 96 percent of the bar.
  const [side, setSide] = useState(0)
  const latest = useRef(props)
  // Without this the responder would go on calling the callbacks of the first render.
  latest.current = props
  const { panHandlers } = useMemo(() => {
    // Serves release and termination alike, so the knob returns and the end is reported even when
    // another responder takes the drag.
    const end: PanAnswer = (event, gesture) => {
      setSide(0)
      latest.current.onHandleMoveEnd?.(event, gesture)
    }
    return PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      // Asked when the touch isn't held here yet: a purely sideways move doesn't claim it.
      onMoveShouldSetPanResponder: (_, { dy }) => Math.abs(dy) >= 1,
      onPanResponderMove(event, gesture) {
        // With a limit of 10, a `dx` of 10 leaves the knob in the middle, and -11 gives -1.
        if (latest.current.withTopBar) setSide(Math.abs(gesture.dx) > STRAY ? Math.sign(gesture.dx) : 0)
        latest.current.onHandleMove?.(event, gesture)
      },
      onPanResponderRelease: end,
      onPanResponderTerminate: end,
    })
  }, [])
  return (
    <View style={styles.layer} {...panHandlers}>
      {props.withTopBar && (
        <View style={[styles.bar, { top: scaleSize(20), left: scaleSize(40), right: scaleSize(40) }]}>
          <View style={styles.track} />
          <View style={[styles.knob, { left: `${50 + side * 46}%` }]} />
        </View>
      )}
      {props.children}
    </View>
  )
}

/**
 * Half of it serves as negative margin, so the knob's middle lies at its percentage.
 */
const KNOB = 28
const styles = StyleSheet.create({
  layer: {
    position: 'absolute',
    inset: 0,
    alignItems: 'center',
    justifyContent: 'center',
    touchAction: 'none',
  },
  bar: { position: 'absolute', height: KNOB, justifyContent: 'center', pointerEvents: 'none' },
  track: { height: 8, borderRadius: 4, backgroundColor: color.blue1 },
  knob: {
    position: 'absolute',
    width: KNOB,
    height: KNOB,
    marginLeft: -KNOB / 2,
    borderRadius: KNOB / 2,
    borderWidth: 3,
    borderColor: color.white,
    backgroundColor: color.blue1,
  },
})
