import { useEffect, useLayoutEffect, useRef, useState, useSyncExternalStore } from 'react'
import { StyleSheet, View } from 'react-native'
import { glide } from '@/components/glide'
import { look } from '@/components/look'
import { sheet } from '@/components/Pop/sheet'
import { useBackKey } from '@/components/useBackKey'
import { isAcross, useDevice } from '@/components/useDevice'
import { useOwnKeyboard } from '@/components/useOwnKeyboard'
import { Const } from '@/constants/Const'
import { zIndexLevel } from '@/styles'
import { GLOBAL } from '@/utils/GLOBAL'
import { usePageFocus } from '@/utils/navigation/page'
import type { MapScreen } from '../MapScreen'
import { OverlayView } from '../OverlayView'
import { slot } from '../slot'
import { WorkStrip } from '../strip/WorkStrip'
import { ToolBarShell, type ToolbarState } from './ToolBarShell'
import { ToolbarBottomButtons } from './ToolbarBottomButtons'
import { ToolbarContentView } from './ToolbarContentView'
import { ToolbarDispatcher } from './ToolbarDispatcher'
import { ToolbarMenuDialog } from './ToolbarMenuDialog'
import { TouchProgress } from './TouchProgress'
import { uncoverEdited } from './uncoverEdited'

declare module '@/utils/GLOBAL' {
  interface Registry {
    /** The toolbar of the open map or scene. */
    toolBox?: ToolBarShell
    /** The same one, as the pages beside the map call it. */
    ToolBar?: ToolBarShell
  }
}

/** The panel in which every tool of a map shows its items: below the map, beside it when the device lies across. */
export function ToolBar({ screen }: { screen: Partial<MapScreen> }) {
  const [shell] = useState(() => new ToolBarShell())
  const state = useSyncExternalStore(shell.subscribe, () => shell.state)
  const device = useDevice()
  const across = isAcross(device)
  const [isVisible, setVisible] = useState(true)
  const shown = useLastShown(state)

  useLayoutEffect(() => shell.attach(screen))
  // Before the effects of what else lies over the map: some of it follows the toolbar.
  useLayoutEffect(() => {
    GLOBAL.toolBox = shell
    GLOBAL.ToolBar = shell
    return () => {
      GLOBAL.toolBox = undefined
      GLOBAL.ToolBar = undefined
      void shell.end().then(() => GLOBAL.toolBox ?? ToolbarDispatcher.setParams())
    }
  }, [shell])
  // biome-ignore lint/correctness/useExhaustiveDependencies: every turn and every other width give the box another shape
  useLayoutEffect(() => {
    shell.turn()
    // By then the map has its new shape, too.
    const timer = setTimeout(() => shell.state.isShow && void uncoverEdited(), Const.ANIMATED_DURATION)
    return () => clearTimeout(timer)
  }, [shell, across, device.width])
  usePageFocus(
    () => setVisible(true),
    () => setVisible(false),
  )
  useBackKey(state.isShow && isVisible, () => void shell.cancel())

  const panel = useRef<View>(null)
  useOwnKeyboard(panel, state.isShow)

  const { isDimmed, updateOverlayView } = shell
  // biome-ignore lint/correctness/useExhaustiveDependencies: whenever that changes
  useLayoutEffect(updateOverlayView, [isDimmed])

  const away = across ? styles.right : styles.down
  return (
    <>
      <OverlayView ref={slot('OverlayView')} onPress={() => void shell.overlayOnPress()} />
      <View style={styles.screen}>
        {state.isTouchProgress && state.isFullScreen && <TouchProgress shell={shell} state={state} />}
        {state.showMenuDialog && <ToolbarMenuDialog state={state} />}
        {state.isShow && <WorkStrip bar={state.type} />}
        <View
          ref={panel}
          tabIndex={-1}
          inert={!state.isShow}
          style={[
            styles.panel,
            across ? styles.atRight : [sheet, styles.atBottom],
            glide('transform'),
            state.isShow ? styles.here : away,
          ]}
        >
          <ToolbarContentView shell={shell} state={shown} />
          <ToolbarBottomButtons shell={shell} buttons={shown.buttons} />
        </View>
      </View>
    </>
  )
}

/** What slides out still shows what it showed. Afterwards it is let go. */
function useLastShown(state: ToolbarState): ToolbarState {
  const [last, setLast] = useState(state)
  if (state.isShow && last !== state) setLast(state)
  useEffect(() => {
    if (state.isShow) return
    const timer = setTimeout(() => setLast(state), Const.ANIMATED_DURATION)
    return () => clearTimeout(timer)
  }, [state])
  return state.isShow ? state : last
}

/** Of the panel's own size: the toolkit hands it on, though its types know numbers alone. */
const all = '100%' as unknown as number

const styles = StyleSheet.create({
  // What waits outside must not be scrolled to: a focus on it would move the whole map.
  screen: {
    position: 'absolute',
    inset: 0,
    zIndex: zIndexLevel.FOUR,
    overflow: 'clip' as 'hidden',
    pointerEvents: 'box-none',
  },
  panel: {
    position: 'absolute',
    // The menu over the map must not cover the button that closes it.
    zIndex: zIndexLevel.THREE,
    overflow: 'hidden',
    backgroundColor: look.surface,
    boxShadow: '0 0 12px rgba(0, 0, 0, 0.3)',
    // Its controls show where the keyboard is.
    outlineStyle: 'none',
  },
  here: { transform: [] },
  down: { transform: [{ translateY: all }] },
  right: { transform: [{ translateX: all }] },
  atBottom: {
    left: 0,
    right: 0,
    bottom: 0,
    maxHeight: '85%',
  },
  atRight: {
    top: 0,
    bottom: 0,
    right: 0,
    maxWidth: '85%',
    flexDirection: 'row',
  },
})
