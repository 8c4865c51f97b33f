/*
 * Watches the touches on its parent element and turns a downward pull into a sign that follows the
 * finger. Letting go at the full depth calls `onRefresh`, and the sign stays until that promise
 * settles. The listeners are attached once and share `start` and `way`, while the state serves the
 * drawing.
 */
import { useEffect, useRef, useState } from 'react'
import { ActivityIndicator, StyleSheet, View } from 'react-native'
import { words } from '@/language'
import { color } from '@/styles'
import { glide } from './glide'
import { look } from './look'

/** How far the list has to be pulled, in layout units. */
const enough = 70

/** For a `ScrollView`: whoever pulls the list down at its top has it read again. */
export function RefreshControl({ onRefresh }: { onRefresh: () => Promise<unknown> }) {
  const place = useRef<View>(null)
  const [pulled, setPulled] = useState(0)
  const [isReading, setReading] = useState(false)
  // The listeners live as long as the component, so they reach the owner's newest callback through
  // this ref.
  const latest = useRef(onRefresh)
  latest.current = onRefresh

  useEffect(() => {
    // The touches and `scrollTop` are taken from the direct parent, so the place of this control
    // in the tree decides what it watches.
    const list = (place.current as unknown as HTMLElement).parentElement
    let start: Touch | undefined
    // Mirrors `pulled`, whose value from the first render is the only one that these listeners
    // could see.
    let way = 0
    const move = (next: number) => {
      way = next
      setPulled(next)
    }
    const begin = ({ touches: [finger, another] }: TouchEvent) => {
      // A pull counts only if it begins with one finger and the list at its very top.
      start = !another && list?.scrollTop === 0 ? finger : undefined
    }
    const pull = ({ touches: [finger] }: TouchEvent) => {
      if (!start || !finger) return
      // The sign moves half as far as the finger: 100 down gives 50, and 140 reaches the limit of
      // 70. Upward movement counts as 0.
      const [across, down] = [Math.abs(finger.clientX - start.clientX), finger.clientY - start.clientY]
      // A finger that first goes elsewhere scrolls, or turns the page.
      if (way === 0 && across > down) start = undefined
      else move(Math.min(Math.max(down, 0) / 2, enough))
    }
    const end = ({ type }: TouchEvent) => {
      // Has to be read before `move(0)` clears `way`. A cancelled touch never starts a reading,
      // however far it went.
      const isMeant = way === enough && type === 'touchend'
      start = undefined
      move(0)
      if (!isMeant) return
      setReading(true)
      latest
        .current()
        .catch((error: unknown) => console.warn(`The list can't be read again: ${error}`))
        .finally(() => setReading(false))
    }
    const stop = new AbortController()
    // Passive listeners can't block scrolling, so the browser needn't wait for them. Aborting the
    // one signal removes all four.
    const options = { passive: true, signal: stop.signal }
    list?.addEventListener('touchstart', begin, options)
    list?.addEventListener('touchmove', pull, options)
    list?.addEventListener('touchend', end, options)
    list?.addEventListener('touchcancel', end, options)
    return () => stop.abort()
  }, [])

  // While the list is read, the sign rests at the full depth although `pulled` is back at 0. It
  // glides only then; under a finger it follows directly.
  const depth = isReading ? enough : pulled
  return (
    <View ref={place} style={styles.place}>
      {depth > 0 && (
        <View
          style={[styles.sign, pulled === 0 && glide('transform'), { transform: [{ translateY: depth }] }]}
        >
          <ActivityIndicator
            aria-label={words().Prompt.LOADING}
            animating={isReading || depth === enough}
            hidesWhenStopped={false}
            color={color.accent}
          />
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  place: { height: 0, zIndex: 1, alignItems: 'center' },
  sign: {
    position: 'absolute',
    top: -44,
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: look.surface,
    boxShadow: '0 1px 6px #0005',
  },
})
