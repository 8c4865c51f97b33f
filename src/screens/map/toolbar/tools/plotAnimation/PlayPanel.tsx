/*
 * Shows a running animation: a clock, the names of the nodes that move now, a bar for each node
 * with a hand at the current second, and the buttons passed in. The engine keeps the time; its
 * events replace `play`, and everything else is worked out from that on each render. The node list
 * gives names and durations, while `play` gives the starts that hold for this run. The buttons
 * don't touch the state here, so their effect shows only through the next event.
 */
import { useEffect, useState } from 'react'
import { StyleSheet, Text, View } from 'react-native'
import { OMap, type PlayState } from '@/bridge/EngineBridge'
import { MTBtn } from '@/components'
import { look } from '@/components/look'
import { isAcross, useDevice } from '@/components/useDevice'
import { useRead } from '@/components/useRead'
import { words } from '@/language'
import { size } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { isolated } from '@/utils/isolated'
import type { ToolbarItem } from '../../FunctionModule'
import { share, TimeBar } from './TimeBar'
import { timeText } from './timeText'

/** Layout units for the bars of all nodes together. */
const room = 48

/** How far the play is, what moves now, and the buttons that rule it. */
export function PlayPanel({ items }: { items: readonly ToolbarItem[] }) {
  const across = isAcross(useDevice())
  // Undefined until the first event or answer. The defaults further down then show a clock at zero
  // with nothing moving.
  const [play, setPlay] = useState<PlayState>()
  const [nodes = []] = useRead(() => OMap.getAnimationNodeList(), [])
  useEffect(() => {
    // Subscribing comes before asking, so no event is missed in between. An event may overtake the
    // answer, and then `last ?? state` keeps the event, as the answer would set the clock back.
    const subscription = OMap.onAnimation(setPlay)
    void OMap.getAnimationState().then((state) => setPlay((last) => last ?? state))
    return () => subscription.remove()
  }, [])

  const { second = 0, length = 0, starts = [], waits = false } = play ?? {}
  // A node moves from its start up to, but not including, its end: with start 2 and duration 3 it
  // is named at 2 and at 4.9, but no longer at 5. A missing start becomes Infinity, so that node
  // isn't moving yet. Starts are looked up by list position here and by `index` for the bars, so
  // the two must agree.
  const moving = nodes.filter(({ isGone, durationTime }, n) => {
    const start = starts[n] ?? Infinity
    return !isGone && play?.state !== 'off' && start <= second && second < start + durationTime
  })
  // The total is rounded up, so the end must be too: a play of 7.4 seconds ends at 8 of 8, where
  // rounding down would stop at 7 of 8. While it runs, only full seconds count.
  const whole = play?.state === 'over' ? Math.ceil : Math.floor
  // The bars share `room`: 4 nodes get the full 10 units each, 12 nodes get 48 / 12 = 4, of which
  // 3.2 are bar and 0.8 is gap.
  const rowHeight = Math.min(10, room / Math.max(1, nodes.length))
  const small = { fontSize: size.fontSize.fontSizeSm }
  return (
    <View style={[styles.panel, across && styles.column]}>
      <View style={styles.state}>
        <Text style={[styles.clock, { fontSize: size.fontSize.fontSizeLg }]}>
          {isolated(`${timeText(whole(second))} / ${timeText(Math.ceil(length))}`)}
        </Text>
        <Text role="status" numberOfLines={across ? 3 : 1} style={[styles.now, small]}>
          {waits ? words().Application.ANIMATION_WAITS : moving.map(({ name }) => isolated(name)).join(', ')}
        </Text>
      </View>
      <View
        role="progressbar"
        aria-label={words().Map_Main_Menu.PLOTTING_ANIMATION}
        aria-valuemin={0}
        aria-valuemax={length}
        aria-valuenow={Math.min(length, Math.floor(second))}
        style={[styles.times, { gap: 0.2 * rowHeight }]}
      >
        {nodes.map(({ index, durationTime, start }) => (
          <TimeBar
            key={index}
            start={starts[index] ?? start}
            duration={durationTime}
            length={length}
            height={0.8 * rowHeight}
          />
        ))}
        <View style={[styles.hand, { start: share(second, length) }]} />
      </View>
      <View style={across ? styles.buttonsAcross : styles.buttons}>
        {items.map((item) => (
          <MTBtn
            key={item.key}
            title={item.title}
            image={item.image}
            textStyle={{ fontSize: size.fontSize.fontSizeXs }}
            imageStyle={styles.icon}
            style={styles.button}
            onPress={() => void GLOBAL.toolBox?.tap(item.key, () => item.action?.(item))}
          />
        ))}
      </View>
    </View>
  )
}

/**
 * `hand` is positioned absolutely so that it crosses the bars instead of taking a place among
 * them. The minimum height of `times` leaves it something to stand on when there are no nodes.
 */
const styles = StyleSheet.create({
  panel: { paddingTop: 12, paddingHorizontal: 16, gap: 8 },
  column: { height: '100%', paddingBottom: 12 },
  state: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 16, alignItems: 'baseline' },
  clock: { color: look.ink, fontWeight: '600', fontVariant: ['tabular-nums'] },
  now: { flex: 1, minWidth: 120, minHeight: 20, color: look.quiet, textAlign: 'left' },
  times: { minHeight: 8, justifyContent: 'center' },
  hand: { position: 'absolute', top: -3, bottom: -3, width: 2, backgroundColor: look.alarm },
  buttons: { flexDirection: 'row', justifyContent: 'space-around' },
  buttonsAcross: { flex: 1, justifyContent: 'space-evenly' },
  button: { minWidth: 88, minHeight: 64 },
  icon: { width: 32, height: 32 },
})
