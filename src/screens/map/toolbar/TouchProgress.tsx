/*
 * Lets the user change one number of the current tool by dragging, by keys or by typing. The
 * tool's hooks supply the number with its range, show values on trial and keep the final one.
 * While a drag or a held key goes on, `tryOut` sends values to the map; all three ways finish in
 * `end`, which waits for the last trial and then has the value kept inside `shell.tap`. The
 * handlers are made once and share `start`, `tried` and `trying`, so they read the props and state
 * of the present render through `latest`.
 */
import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { PanResponder, StyleSheet, Text, TextInput, View } from 'react-native'
import { markText } from '@/components/Input/markText'
import { numberKeyboard } from '@/components/Input/numberKeyboard'
import { textAfter } from '@/components/Input/typedNumber'
import { fieldLook, look } from '@/components/look'
import { keepFromFlinging } from '@/components/OverMap/keepFromFlinging'
import { useOwnKeyboard } from '@/components/useOwnKeyboard'
import { useRead } from '@/components/useRead'
import { color, size } from '@/styles'
import type { ToolBarShell, ToolbarState } from './ToolBarShell'
import { ToolbarDispatcher } from './ToolbarDispatcher'

/** A finger that goes so far up or down wants the menu, in layout units. */
const menuDrag = 20
/** One that hardly moves only looks at the value. */
const aTap = 4

/** Steps that a key goes. */
const keySteps: Partial<Record<string, number>> = {
  ArrowLeft: -1,
  ArrowDown: -1,
  ArrowRight: 1,
  ArrowUp: 1,
  PageDown: -10,
  PageUp: 10,
  Home: Number.NEGATIVE_INFINITY,
  End: Number.POSITIVE_INFINITY,
}

const hooks = () => ToolbarDispatcher.getData().actions ?? {}

/**
 * A slider as wide as the map for one number of the current tool: a finger drags it anywhere on the map, keys move it, and
 * the number can be typed.
 */
export function TouchProgress({ shell, state }: { shell: ToolBarShell; state: ToolbarState }) {
  const { selectKey } = state
  // Stays undefined when the tool has no such hook, and then nothing is drawn. The setter changes
  // the number on the screen without asking the tool again.
  const [info, , setInfo] = useRead(async () => hooks().getTouchProgressInfo?.(selectKey), [selectKey])
  // Starts at 1 so that `valueAt` never divides by 0 before the layout is known.
  const [width, setWidth] = useState(1)
  // Written at each render. The handlers below would otherwise keep the `info`, `width` and
  // `selectKey` of the first one.
  const latest = useRef({ info, width, selectKey })
  latest.current = { info, width, selectKey }

  const area = useRef<View>(null)
  // The view behind `area` exists only once there is `info`, so the effect has to run again when
  // this changes, not just on mounting.
  const isShown = info !== undefined
  useOwnKeyboard(area, isShown)
  useEffect(() => (isShown ? keepFromFlinging(area.current) : undefined), [isShown])

  // Made in the initializer of a state so that a render in the middle of a drag doesn't reset the
  // variables below.
  const [{ panHandlers, press, release, enter }] = useState(() => {
    // The value before the present change, from which a drag is measured and to which a broken-off
    // one returns.
    let start = 0
    /** The last value that the map was asked to show; the one before it may still be on its way. */
    let tried: number | undefined
    let trying: Promise<void> | undefined
    // Runs one call of the hook at a time and skips what is out of date: if the finger passes 4, 5
    // and 6 while the map still works on 3, only 6 follows.
    const tryOut = (value: number) => {
      const hook = hooks().tryTouchProgressInfo
      // Before the first trial the map still shows `start`. After one, going back to `start`
      // counts as a new value and is shown too.
      if (!hook || value === (tried ?? start)) return
      tried = value
      trying ??= (async () => {
        // `shown` is undefined at first, so there is at least one pass. A later `tryOut` only
        // changes `tried`, which this loop notices after its await.
        for (let shown: number | undefined; shown !== tried; ) {
          shown = tried
          await hook(shown!, latest.current.selectKey)
        }
      })()
        .catch((error: unknown) => console.warn(`The map can't show ${tried}: ${error}`))
        .finally(() => {
          // Also after a failure, so that the next value can start a new loop.
          trying = undefined
        })
    }
    const end = async (value: number) => {
      show(value)
      // A mere tap leaves the tool alone. Once something was tried, even `start` has to be sent,
      // because the map shows another value by then.
      if (value === start && tried === undefined) return
      // Otherwise a late trial could overwrite the value that is to be kept. A failed one was
      // caught above and doesn't stop this.
      await trying
      tried = undefined
      const { selectKey } = latest.current
      await shell.tap(`slider ${value}`, async () => {
        const kept = await hooks().setTouchProgressInfo?.(value, selectKey)
        // The tool may answer with another number than it was given, and that one is then shown.
        if (typeof kept === 'number') show(kept)
      })
    }
    // The limits come after the rounding, so both ends can be reached even if they are no whole
    // steps: with a step of 5 and a range of 1 to 18, 17.9 becomes 20 and then 18. The infinite
    // values of Home and End land on the limits in the same way.
    const allowed = (value: number) => {
      const { range, step = 1 } = latest.current.info!
      return Math.min(range[1], Math.max(range[0], Math.round(value / step) * step))
    }
    // Counts from `start`, not from where the finger lies; the whole width is the whole range.
    // From 20 in a range of 0 to 100, a drag of 100 on a width of 400 gives 45.
    const valueAt = (dx: number) => {
      const { info, width } = latest.current
      const [lowest, highest] = info!.range
      return allowed(start + (dx / width) * (highest - lowest))
    }
    const show = (value: number) => setInfo((last) => last && { ...last, value })
    const { panHandlers } = PanResponder.create({
      onStartShouldSetPanResponder: () => latest.current.info !== undefined,
      onPanResponderGrant() {
        start = latest.current.info!.value
      },
      onPanResponderMove(_, { dx, dy }) {
        // A drag that is more upright than level may be on its way to the menu, so it doesn't
        // change the value.
        if (Math.abs(dx) <= Math.abs(dy)) return
        show(valueAt(dx))
        tryOut(valueAt(dx))
      },
      onPanResponderRelease(_, { dx, dy }) {
        const isForMenu = Math.abs(dy) > Math.max(menuDrag, Math.abs(dx))
        // For the menu and for a tap the value goes back to `start`, which also undoes what was
        // tried on the way. A drag of 10 across and 30 down is for the menu.
        void end(isForMenu || Math.abs(dx) < aTap ? start : valueAt(dx))
        if (isForMenu) void shell.menu()
      },
      // When something else takes over the gesture, nothing of it is kept.
      onPanResponderTerminate: () => void end(start),
    })
    return {
      panHandlers,
      /** The map is shown every value while a key is held, and keeps the last one. */
      press(event: KeyboardEvent) {
        const steps = keySteps[event.key]
        // Other keys, such as Tab, keep their usual effect.
        if (!steps) return
        event.preventDefault()
        const { value, step = 1 } = latest.current.info!
        // Repeats of a held key leave `start` alone. If it moved along, `end` could take the value
        // at a limit for unchanged.
        if (!event.repeat) start = value
        // From 2.8 the next is 3, and back 2.
        const whole = steps > 0 ? Math.floor : Math.ceil
        // With a step of 0.5, 2.8 is 5.6 steps: up gives 6 steps or 3, down gives 5 steps or 2.5.
        const next = allowed(whole(value / step + steps) * step)
        show(next)
        tryOut(next)
      },
      release: ({ key }: KeyboardEvent) => void (keySteps[key] && end(latest.current.info!.value)),
      enter(value: number) {
        // There was no drag or key to set it, and `end` compares with it.
        start = latest.current.info!.value
        void end(allowed(value))
      },
    }
  })

  if (!info) return null
  const { value, range, title, unit = '' } = info
  // What the layer had before may lie outside of what can be chosen.
  const share = Math.min(100, Math.max(0, ((value - range[0]) / (range[1] - range[0])) * 100))
  const letters = { fontSize: size.fontSize.fontSizeLg }
  return (
    <View style={styles.area}>
      <View
        ref={area}
        {...panHandlers}
        role="slider"
        tabIndex={0}
        aria-label={title}
        aria-valuemin={range[0]}
        aria-valuemax={range[1]}
        aria-valuenow={value}
        aria-valuetext={`${readable(value)}${unit}`}
        onKeyDown={press}
        onKeyUp={release}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
        style={styles.finger}
      />
      <View role="group" style={styles.tip}>
        <label style={{ display: 'contents' }}>
          <View style={styles.row}>
            <Text style={[styles.text, letters]}>{title}</Text>
            <NumberField title={title} value={value} onEnter={enter} />
            <Text style={[styles.text, letters]}>{unit}</Text>
          </View>
        </label>
        <View style={styles.track}>
          <View style={[styles.done, { width: `${share}%` }]} />
          <View style={[styles.knob, { left: `${share}%` }]} />
        </View>
      </View>
    </View>
  )
}

/** A layer of 2.8333 mm is read as one of 2.8 mm. */
const readable = (value: number) => String(Math.round(value * 10) / 10)

interface NumberFieldProps {
  title: string
  value: number
  onEnter(value: number): void
}

/** Gives on the number that was typed when the user leaves it. One that was emptied changes nothing. */
function NumberField({ title, value, onEnter }: NumberFieldProps) {
  // Undefined while nothing has been typed; the field then follows `value`.
  const [typed, setTyped] = useState<string>()
  const shown = typed ?? readable(value)
  function type(text: string) {
    const next = textAfter(shown, text, numberKeyboard)
    // If the text stays the same, nothing counts as typed. Leaving the field would otherwise enter
    // the rounded 2.8 in place of 2.8333.
    if (next !== shown) setTyped(next)
  }
  function end() {
    // Text without a number gives NaN and is dropped, as is a field that was only visited.
    const number = Number.parseFloat(typed ?? '')
    if (!Number.isNaN(number)) onEnter(number)
    // The field shows `value` again, so a number beyond the range is replaced by the limit that
    // was kept.
    setTyped(undefined)
  }
  return (
    <TextInput
      aria-label={title}
      value={shown}
      keyboardType={numberKeyboard}
      returnKeyType="done"
      onFocus={markText}
      onChangeText={type}
      onBlur={end}
      style={[styles.number, { fontSize: Math.max(16, size.fontSize.fontSizeLg) }]}
    />
  )
}

/**
 * The knob is centered on its share of the track: half of its 28 is the margin of -14, and 3 - 14
 * is the top of -11. `touchAction: 'none'` keeps the browser from taking a drag for scrolling.
 */
const styles = StyleSheet.create({
  area: { position: 'absolute', inset: 0, pointerEvents: 'box-none' },
  finger: { position: 'absolute', inset: 0, touchAction: 'none', outlineOffset: -3 },
  // A finger on the track takes the slider behind it.
  tip: {
    pointerEvents: 'box-none',
    gap: 18,
    alignSelf: 'center',
    width: '92%',
    maxWidth: 560,
    marginVertical: 16,
    padding: 16,
    paddingBottom: 24,
    borderRadius: 14,
    backgroundColor: look.surface,
    boxShadow: '0 2px 12px rgba(0, 0, 0, 0.3)',
  },
  row: { flexDirection: 'row', gap: 10, alignItems: 'center', justifyContent: 'center' },
  text: { flexShrink: 1, color: look.ink },
  number: { ...fieldLook, width: 76, height: 44, textAlign: 'center' },
  track: {
    pointerEvents: 'none',
    height: 6,
    marginHorizontal: 14,
    borderRadius: 3,
    backgroundColor: look.line,
  },
  done: { height: 6, borderRadius: 3, backgroundColor: color.accent },
  knob: {
    position: 'absolute',
    top: -11,
    width: 28,
    height: 28,
    marginLeft: -14,
    borderRadius: 14,
    backgroundColor: color.accent,
    borderWidth: 3,
    borderColor: '#FFFFFF',
    boxShadow: '0 1px 4px rgba(0, 0, 0, 0.4)',
  },
})
