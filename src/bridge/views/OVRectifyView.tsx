/*
 * Lays out two frames and has showTwinMaps fill them from the engine's session. The control points
 * of that session decide how the room is split: each change is copied into state, which sets how
 * far either half grows. The maps are started once per mounting, while layout and split may change
 * at any time after.
 */
import { type ComponentProps, useEffect, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { engine } from '../engine'

interface Properties extends ComponentProps<typeof View> {
  /** What the halves are called: the data to register, and what they are brought to. */
  titles: { original: string; target: string }
  language?: string
}

/**
 * The order matters twice: the effect takes the frames apart in it, and the render gives the split
 * to the first and the rest to the second.
 */
const sides = ['original', 'target'] as const

/** The two halves of a registration, side by side or above each other as there is room. */
export function OVRectifyView({ titles, language: _language, style: _style, ...more }: Properties) {
  const frames = { original: useRef<View>(null), target: useRef<View>(null) }
  // Set from the measured frame: wider than high puts the halves side by side, otherwise they lie
  // above each other.
  const [isAcross, setAcross] = useState(false)
  // The original's part of the room. At 0.7 the original grows by 0.7 and the target by 0.3; as
  // both start from a basis of 0, these are their true proportions.
  const [split, setSplit] = useState(0.5)
  // Keeps the titles of the first render for the effect, which runs once. Later titles change the
  // labels of the halves, but aren't passed to showTwinMaps again.
  const first = useRef({ titles, frames })

  useEffect(() => {
    let isGone = false
    let end = () => {}
    const start = async () => {
      const [session, { showTwinMaps }, { controlPointsOf }] = await Promise.all([
        engine(),
        import('@/engine/registration/twinMaps'),
        import('@/engine/registration/ControlPoints'),
      ])
      if (isGone) return
      const { titles, frames } = first.current
      const [original, target] = sides.map((side) => frames[side].current as unknown as HTMLElement)
      const points = controlPointsOf(session)
      const stops = [
        points.onChange(() => setSplit(points.now.split)),
        showTwinMaps(session, { original, target }, titles),
      ]
      // Set only when both parts have started; from then on unmounting stops the listening and the
      // maps together.
      end = () => {
        for (const stop of stops) stop()
      }
    }
    start().catch((error: Error) => console.error(`The maps can't come up: ${error.message}`))
    return () => {
      isGone = true
      end()
    }
  }, [])

  return (
    <View
      {...more}
      onLayout={({ nativeEvent: { layout } }) => setAcross(layout.width > layout.height)}
      style={[styles.frame, isAcross && styles.across]}
    >
      {sides.map((side, place) => (
        <View
          key={side}
          ref={frames[side]}
          role="application"
          aria-label={titles[side]}
          tabIndex={0}
          style={[styles.half, { flexGrow: place ? 1 - split : split }]}
        />
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  frame: { flex: 1, gap: 4, backgroundColor: '#26313A' },
  across: { flexDirection: 'row' },
  half: { flexBasis: 0, minWidth: 0, minHeight: 0, backgroundColor: '#FFFFFF' },
})
