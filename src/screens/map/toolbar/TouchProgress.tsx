import { useEffect, useRef, useState } from 'react'
import { PanResponder, StyleSheet, Text, View } from 'react-native'
import { look } from '@/components/look'
import { color, size } from '@/styles'
import type { TouchProgressInfo } from './FunctionModule'
import type { ToolBarShell, ToolbarState } from './ToolBarShell'
import { ToolbarDispatcher } from './ToolbarDispatcher'

/** A finger that goes so far up or down wants the menu, in layout units. */
const menuDrag = 20
/** One that hardly moves only looks at the value. */
const aTap = 4

const hooks = () => ToolbarDispatcher.getData().actions ?? {}

/** Else a quick finger flings, and the browser takes the next tap, on a button, for the end of that. */
function keepFromFlinging(area: View | null) {
  const element = area as unknown as HTMLElement | null
  const prevent = (event: TouchEvent) => event.preventDefault()
  element?.addEventListener('touchmove', prevent, { passive: false })
  return () => element?.removeEventListener('touchmove', prevent)
}

/** A slider as wide as the map for one number of the current tool: a finger drags it anywhere on the map. */
export function TouchProgress({ shell, state }: { shell: ToolBarShell; state: ToolbarState }) {
  const { selectKey } = state
  const [info, setInfo] = useState<TouchProgressInfo>()
  const [width, setWidth] = useState(1)
  const latest = useRef({ info, width, selectKey })
  latest.current = { info, width, selectKey }

  useEffect(() => {
    let wanted = true
    void (async () => {
      const found = await hooks().getTouchProgressInfo?.(selectKey)
      if (wanted) setInfo(found)
    })()
    return () => {
      wanted = false
    }
  }, [selectKey])

  const [{ panHandlers }] = useState(() => {
    let start = 0
    /** The last value that the map was asked to show; the one before it may still be on its way. */
    let tried: number | undefined
    let trying: Promise<void> | undefined
    const tryOut = (value: number) => {
      const hook = hooks().tryTouchProgressInfo
      if (!hook || value === (tried ?? start)) return
      tried = value
      trying ??= (async () => {
        for (let shown: number | undefined; shown !== tried; ) {
          shown = tried
          await hook(shown!, latest.current.selectKey)
        }
      })()
        .catch((error: unknown) => console.warn(`The map can't show ${tried}: ${error}`))
        .finally(() => {
          trying = undefined
        })
    }
    const end = async (value: number) => {
      show(value)
      if (value === start && tried === undefined) return
      await trying
      tried = undefined
      const { selectKey } = latest.current
      await shell.tap('slider', () => hooks().setTouchProgressInfo?.(value, selectKey))
    }
    const valueAt = (dx: number) => {
      const { info, width } = latest.current
      const { range, step = 1 } = info!
      const value = Math.round((start + (dx / width) * (range[1] - range[0])) / step) * step
      return Math.min(range[1], Math.max(range[0], value))
    }
    const show = (value: number) => setInfo((last) => last && { ...last, value })
    return PanResponder.create({
      onStartShouldSetPanResponder: () => latest.current.info !== undefined,
      onPanResponderGrant() {
        start = latest.current.info!.value
      },
      onPanResponderMove(_, { dx, dy }) {
        if (Math.abs(dx) <= Math.abs(dy)) return
        show(valueAt(dx))
        tryOut(valueAt(dx))
      },
      onPanResponderRelease(_, { dx, dy }) {
        const isForMenu = Math.abs(dy) > Math.max(menuDrag, Math.abs(dx))
        void end(isForMenu || Math.abs(dx) < aTap ? start : valueAt(dx))
        if (isForMenu) void shell.menu()
      },
      onPanResponderTerminate: () => void end(start),
    })
  })

  if (!info) return null
  const { value, range, title, unit = '' } = info
  // What the layer had before may lie outside of what can be chosen.
  const share = Math.min(100, Math.max(0, ((value - range[0]) / (range[1] - range[0])) * 100))
  return (
    <View
      ref={keepFromFlinging}
      {...panHandlers}
      role="slider"
      aria-label={title}
      aria-valuemin={range[0]}
      aria-valuemax={range[1]}
      aria-valuenow={value}
      aria-valuetext={`${value}${unit}`}
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={styles.area}
    >
      <View style={styles.tip}>
        <Text
          style={[styles.text, { fontSize: size.fontSize.fontSizeLg }]}
        >{`${title}     ${value}${unit}`}</Text>
        <View style={styles.track}>
          <View style={[styles.done, { width: `${share}%` }]} />
          <View style={[styles.knob, { left: `${share}%` }]} />
        </View>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  area: { position: 'absolute', inset: 0, touchAction: 'none' },
  tip: {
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
  text: { textAlign: 'center', color: look.ink, whiteSpace: 'pre' },
  track: { height: 6, marginHorizontal: 14, borderRadius: 3, backgroundColor: look.line },
  done: { height: 6, borderRadius: 3, backgroundColor: color.item_selected_bg },
  knob: {
    position: 'absolute',
    top: -11,
    width: 28,
    height: 28,
    marginLeft: -14,
    borderRadius: 14,
    backgroundColor: color.item_selected_bg,
    borderWidth: 3,
    borderColor: '#FFFFFF',
    boxShadow: '0 1px 4px rgba(0, 0, 0, 0.4)',
  },
})
