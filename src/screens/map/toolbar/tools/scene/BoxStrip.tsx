/*
 * Shows one value of the clip box as a slider that answers to fingers, signs and arrow keys. The
 * value lives in `clipSetting`, not here: all three ways end in `change`, which writes there, and
 * the subscription draws the strip again. `lean` owns the one timer that keeps the value running,
 * so whatever starts it must also lead to `lean(0)`.
 */
import { type KeyboardEvent, useEffect, useRef, useSyncExternalStore } from 'react'
import { Pressable, StyleSheet, Text, View } from 'react-native'
import { PanResponderView } from '@/components'
import { look } from '@/components/look'
import { words } from '@/language'
import { letters } from '@/platform/letters'
import { size } from '@/styles'
import { type BoxValue, clipSetting, limits, within } from './clipSetting'

/** So far a finger may stray before the value runs, in layout units. */
const stray = 10
/** In ms. */
const beat = 100

interface Props {
  name: BoxValue
  title: string
  toMenu(): unknown
}

/**
 * Changes one value of the box for as long as a finger leans to one side, and by one step with each tap on a sign. Dragged up
 * or down, it leads to the menu.
 */
export function BoxStrip({ name, title, toMenu }: Props) {
  // Without a box there is no value, and 0 is shown.
  const value = useSyncExternalStore(clipSetting.subscribe, clipSetting.now)?.[name] ?? 0
  // A ref, because the timer isn't drawn and the handlers of each render must find the same one.
  const running = useRef<{ side: number; timer?: ReturnType<typeof setInterval> }>({ side: 0 })

  function change(by: number) {
    // Reads the store instead of `value`: the interval keeps the function of the render that
    // started it, and would add to the same old number on each beat. Without a box nothing is
    // changed.
    const present = clipSetting.now()?.[name]
    if (present !== undefined) clipSetting.change({ [name]: within(name, present + by) })
  }
  function lean(side: number) {
    // A drag reports many moves to the same side. Restarting the timer on each would keep putting
    // off the next beat. With a beat of 100 ms the value changes by `pace` about ten times a
    // second; side 0 just stops it.
    if (side === running.current.side) return
    clearInterval(running.current.timer)
    running.current = {
      side,
      timer: side ? setInterval(() => change(side * limits[name].pace), beat) : undefined,
    }
  }
  // If the strip goes away under a finger, no release arrives here, and the interval would run on.
  useEffect(() => () => clearInterval(running.current.timer), [])

  function press(event: KeyboardEvent) {
    // Keys other than the arrows give undefined and keep their usual effect, so Tab still moves
    // on.
    const side = { ArrowLeft: -1, ArrowDown: -1, ArrowRight: 1, ArrowUp: 1 }[event.key]
    if (!side) return
    event.preventDefault()
    change(side * limits[name].pace)
  }
  const { least, most } = limits[name]
  const { LESS, MORE } = words().Application
  // A tap changes by `step`, while a long press runs by `pace` until the finger lifts. `lean(0)`
  // after a plain tap does nothing, as no side was set.
  const sign = (side: number, label: string) => (
    <Pressable
      role="button"
      aria-label={label}
      onPress={() => change(side * limits[name].step)}
      onLongPress={() => lean(side)}
      onPressOut={() => lean(0)}
      style={({ pressed }) => [styles.button, pressed && styles.held]}
    >
      <Text style={styles.sign}>{side < 0 ? '－' : '＋'}</Text>
    </Pressable>
  )
  return (
    <View style={styles.strip}>
      {sign(-1, LESS)}
      <View
        role="slider"
        tabIndex={0}
        aria-label={title}
        aria-valuemin={least}
        aria-valuemax={most}
        aria-valuenow={value}
        onKeyDown={press}
        style={styles.area}
      >
        <PanResponderView
          withTopBar
          onHandleMove={(_, { dx }) => Math.abs(dx) > stray && lean(Math.sign(dx))}
          onHandleMoveEnd={(_, { dx, dy }) => {
            // The run ends first, whichever way the finger went. With dx 4 and dy -30 the menu
            // opens; with dx 25 and dy 40 it was a sideways drag and doesn't.
            lean(0)
            if (Math.abs(dx) <= stray && Math.abs(dy) > stray) toMenu()
          }}
        >
          <Text style={[styles.value, { fontSize: size.fontSize.fontSizeLg }]}>{`${title}  ${value}`}</Text>
        </PanResponderView>
      </View>
      {sign(1, MORE)}
    </View>
  )
}

const styles = StyleSheet.create({
  strip: {
    height: 96,
    marginVertical: 'auto',
    flexDirection: 'row',
    alignItems: 'center',
  },
  button: { width: 56, height: 96, alignItems: 'center', justifyContent: 'center', outlineOffset: -3 },
  held: { backgroundColor: look.held },
  sign: { fontSize: letters(24), color: look.ink },
  area: { flex: 1, height: '100%', outlineOffset: -3 },
  value: { marginTop: 44, color: look.ink, fontWeight: '600' },
})
