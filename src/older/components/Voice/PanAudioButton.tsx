/*
 * Keeps a floating button at a distance from the right and bottom edges and moves it with the
 * finger. The pan responder is made once, so it reads the current device, place and callback from
 * a ref that each render fills again.
 */
import { useRef, useState } from 'react'
import { Image, PanResponder, StyleSheet, View } from 'react-native'
import { picture } from '@/assets/picture'
import { useDevice } from '@/components/useDevice'
import { words } from '@/language'
import { color } from '@/styles'

export interface PanAudioButtonProps {
  /** Called when a touch on it ends. */
  onPress?: () => void
}

const EDGE = 50
const MARGIN = 10

/** A round button that the user drags to where it is out of the way. */
export function PanAudioButton({ onPress }: PanAudioButtonProps) {
  const device = useDevice()
  const [place, setPlace] = useState({ right: 20, bottom: 130 })
  // Without this the handlers would go on seeing the values of the first render.
  const latest = useRef({ device, place, onPress })
  latest.current = { device, place, onPress }

  const [drag] = useState(() => {
    // On a side of 400 the distance stays between 10 and 340, which keeps the whole button and its
    // margin on the screen.
    const inside = (value: number, side: number) => Math.min(Math.max(value, MARGIN), side - EDGE - MARGIN)
    let start = place
    return PanResponder.create({
      onStartShouldSetPanResponder: () => true,
      // `dx` and `dy` count from the start of the touch, so the place at that moment has to be
      // kept.
      onPanResponderGrant: () => {
        start = latest.current.place
      },
      onPanResponderMove(_, { dx, dy }) {
        const { width, height } = latest.current.device
        // The place counts from right and bottom, so a move to the right or down makes it smaller.
        setPlace({ right: inside(start.right - dx, width), bottom: inside(start.bottom - dy, height) })
      },
      onPanResponderRelease: () => latest.current.onPress?.(),
    })
  })
  return (
    <View
      {...drag.panHandlers}
      role="button"
      tabIndex={0}
      aria-label={words().Application.SPEECH_INPUT}
      style={[styles.button, place]}
    >
      <Image source={picture('microphone white')} style={styles.icon} />
    </View>
  )
}

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    width: EDGE,
    height: EDGE,
    borderRadius: EDGE / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: color.accent,
    boxShadow: '0 4px 12px rgba(0, 0, 0, 0.3)',
    touchAction: 'none',
  },
  icon: { width: 28, height: 28 },
})
