/*
 * Hosts the 3D scene and joins it to the tools, the notices and the way back. On mount, the scene
 * named in the params is opened through `open`, which the tools also get as part of `screen`;
 * `state` then decides whether tools or a notice lie over the view. The engine's listeners are
 * added once and reach the handlers of the latest render through a ref. Leaving goes through
 * `back`, which waits for the first opening, ends the running tool and only then asks about
 * saving.
 */
import { useEffect, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { OScene, OVSceneView, type SceneFault } from '@/bridge/EngineBridge'
import { Container, type ContainerHandle, SurfaceView } from '@/components'
import { isAcross, useDevice } from '@/components/useDevice'
import { ConstToolType } from '@/constants/ConstToolType'
import { words } from '@/language'
import { removeBackAction, setAttributes, setBackAction, store } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { isolated } from '@/utils/isolated'
import { usePageName } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import { BackgroundOverlay } from '../map/BackgroundOverlay'
import { DownloadBar } from '../map/DownloadBar'
import { dialogsOnMap } from '../map/dialogsOnMap'
import { FunctionToolbar } from '../map/FunctionToolbar'
import { HeaderButtons } from '../map/HeaderButtons'
import { MapController } from '../map/MapController'
import { barWidth, MapToolbar } from '../map/MapToolbar'
import { MeasureResult } from '../map/MeasureResult'
import { NameDialog } from '../map/NameDialog'
import { SharesOverMap } from '../map/SharesOverMap'
import { slot } from '../map/slot'
import { ToolBar } from '../map/toolbar/ToolBar'
import { toolFor } from '../map/toolbar/toolFor'
import { useCloseQuestion } from '../map/useCloseQuestion'
import { useFullMap } from '../map/useFullMap'
import { attributeRow } from './attributeRow'
import { AddObjects, type AddObjectsHandle } from './layers/AddObjects'
import { askToSaveScene, isSceneChanged, leaveScene } from './leaveScene'
import { onTap } from './onTap'
import { forgetScene, openScene, usualAction } from './openScene'
import { SceneButtons } from './SceneButtons'
import { SceneNotice } from './SceneNotice'
import type { Map3DParams, SceneScreen } from './SceneScreen'

const type = 'MAP_3D'
/** However long a scene takes, nobody is kept from leaving it for more than this, in ms. */
const longestHold = 15_000

/** What is on the screen. `none`: no scene was asked for. `failed`: it can't be opened. */
type State = 'opening' | 'open' | 'none' | 'failed' | 'noGraphics'

/** The screen on which all work on a 3D scene is done. */
export function Map3D(given: Map3DParams) {
  // Taken from the first render and kept: other params given later open no other scene here.
  const [{ name = '' }] = useState(given)
  const pageName = usePageName()
  const device = useDevice()
  const [state, setState] = useState<State>('opening')
  const [isFree, setFree] = useState(false)
  const [isWaiting, setWaiting] = useState(false)
  const [isDrawn, setDrawn] = useState(false)
  const [measured, setMeasured] = useState<string | number>()
  const frame = useRef<ContainerHandle>(null)
  const adding = useRef<AddObjectsHandle>(null)
  const { showFullMap, isFullMap, isCovered } = useFullMap(frame)

  // Never rejects: an error is logged and becomes false. Only a success changes `state`, so what a
  // failure means is left to the caller; a tool that fails to open another scene leaves the
  // present state alone.
  async function open(wanted: string, server?: string): Promise<boolean> {
    frame.current?.setLoading(true, words().Prompt.LOADING)
    setWaiting(true)
    try {
      const isOpen = await openScene(wanted, server)
      if (isOpen) setState('open')
      return isOpen
    } catch (error) {
      console.error(`The scene can't be opened: ${error}`)
      return false
    } finally {
      // Runs on success and failure alike; otherwise the loading sign would stay and `isWaiting`
      // would keep the notice hidden.
      frame.current?.setLoading(false)
      setWaiting(false)
    }
  }
  const screen: SceneScreen = {
    showFullMap,
    existFullMap: () => showFullMap(false),
    setContainerLoading: (visible, text, options) => frame.current?.setLoading(visible, text, options),
    showMeasureResult: (show, result = '') => setMeasured(show ? result : undefined),
    setInputDialogVisible: dialogsOnMap.setInputDialogVisible,
    openScene: open,
  }

  // Settles the state after the first attempt, and only if it is still `opening`. When the view
  // has reported missing graphics meanwhile, `noGraphics` stays instead of being overwritten with
  // `failed`. Without a name nothing is opened and the state becomes `none`.
  const begin = useRef(async () => {
    const isOpen = name !== '' && (await open(name))
    setState((now) => (now === 'opening' ? (isOpen ? 'open' : name ? 'failed' : 'none') : now))
  })
  useEffect(() => {
    let isGone = false
    forgetScene()
    // Takes the loading sign away and lets `back` work after 15 seconds, though the opening itself
    // goes on. An opening that ends sooner clears the timer and frees the way at once.
    const timer = setTimeout(() => {
      frame.current?.setLoading(false)
      setFree(true)
    }, longestHold)
    void begin.current().then(() => {
      clearTimeout(timer)
      setFree(true)
      // Whoever has left meanwhile doesn't want it any more.
      if (isGone && GLOBAL.openWorkspace) void OScene.closeWorkspace().finally(forgetScene)
    })
    return () => {
      // The opening can't be called back from here, so its end is told that the page has gone and
      // closes what it opened.
      isGone = true
      clearTimeout(timer)
    }
  }, [])

  /** The last tap has brought back what is around the scene. */
  const hasReturned = useRef(false)
  // Taps may hide or show the surroundings only during the usual action and with no toolbar
  // showing; otherwise they belong to the tool in use.
  const hasFreeTaps = () => GLOBAL.action3d === usualAction && !GLOBAL.toolBox?.state.isShow
  const handlers = {
    tapped() {
      // One tap can reach both handlers. This flag tells `touched` that the tap has just ended the
      // full map, as it would otherwise start it again at once. It counts on `tapped` running
      // first, and each tap sets it anew.
      hasReturned.current = isFullMap() && hasFreeTaps()
      if (hasReturned.current) showFullMap(false)
    },
    touched(attributes: Record<string, unknown>) {
      if (hasFreeTaps() && !hasReturned.current) showFullMap(true)
      // Stored whatever tool is in use. The list holds one row, so each object touched replaces
      // the one before.
      void store.dispatch(setAttributes([attributeRow(attributes)]))
    },
  }
  // The listeners below and the tap watcher are made once. Without this ref they would go on
  // calling the handlers of the first render.
  const latest = useRef(handlers)
  latest.current = handlers
  // Always the same one: another would watch besides the last.
  const [watchTaps] = useState(() => (view: View | null) => onTap(view, () => latest.current.tapped()))
  useEffect(() => {
    const listeners = [
      OScene.addAttributeListener({ callback: (attributes) => latest.current.touched(attributes) }),
      OScene.addCircleFlyListen({ callback: () => void flyRound() }),
    ]
    return () => {
      // A listener arrives by promise, so its removal waits for that promise; one that is ready
      // only after the page has gone is still removed.
      for (const listener of listeners) void listener.then(({ remove }) => remove())
    }
  }, [])

  function tell({ kind, layer, reason }: SceneFault) {
    const { Application, Prompt } = words()
    const { SCENE_DRAWN_ANEW, FILE_UNREADABLE, FILE_GONE, SCENE_TEXTURES, SERVER_SILENT } = Application
    // This fault changes the whole page: the tools vanish, and the notice offers only the way
    // back.
    if (kind === 'graphics') return setState('noGraphics')
    if (kind === 'lost') return Toast.show(SCENE_DRAWN_ANEW)
    // Without a network the globe wears the world that comes along.
    if (!layer) return
    // A fault that gives no reason is told as a damaged file.
    const why = {
      damaged: FILE_UNREADABLE,
      missing: FILE_GONE,
      textures: SCENE_TEXTURES,
      silent: SERVER_SILENT,
      offline: Prompt.NO_NETWORK,
      late: Prompt.TYR_AGAIN_LATER.trim(),
    }[reason ?? 'damaged']
    Toast.show(`${isolated(layer)}: ${why}`)
  }

  async function back() {
    // While the first opening holds the page, going back does nothing. Without graphics there is
    // nothing to wait for, so the way is open at once.
    if (!isFree && state !== 'noGraphics') return
    // The tool ends before the question about saving. Only a plain false keeps the user here; a
    // missing toolbox yields undefined and lets the way out go on.
    if ((await GLOBAL.toolBox?.end()) === false) return
    await askToSaveScene(leaveScene)
  }
  // The back action is registered once for a page name, so it goes through this ref; a `back`
  // caught at registration would see the old `isFree` and `state` and keep refusing.
  const latestBack = useRef(back)
  latestBack.current = back
  useEffect(() => {
    void store.dispatch(setBackAction({ key: pageName, action: () => latestBack.current() }))
    return () => void store.dispatch(removeBackAction({ key: pageName }))
  }, [pageName])
  useCloseQuestion(state === 'open', isSceneChanged)

  const hasTools = state !== 'noGraphics'
  return (
    <View style={styles.screen}>
      <Container
        ref={frame}
        showFullInMap
        hideInBackground={false}
        headerProps={{
          title: words().Map_Module.MAP_3D,
          type: 'fix',
          backAction: back,
          titleAtStart: !isAcross(device),
          headerStyle: isAcross(device) && hasTools && { width: 'auto', right: barWidth() },
          headerRight: hasTools && <HeaderButtons type={type} openUndo={() => {}} />,
        }}
        bottomBar={hasTools && <MapToolbar type={type} initIndex={0} />}
        bottomProps={{ type: 'fix' }}
      >
        <View ref={watchTaps} style={styles.scene}>
          <OVSceneView
            aria-label={words().Map_Label.SCENE}
            onGetScene={() => setDrawn(true)}
            onFault={tell}
          />
        </View>
        {!isDrawn && <View style={styles.paper} />}
        <SurfaceView ref={slot('MapSurfaceView')} orientation={device.orientation} />
        {hasTools && (
          <>
            <MapController ref={slot('mapController')}>
              {(heading, setCompass) => <SceneButtons {...{ heading, setCompass }} />}
            </MapController>
            <FunctionToolbar ref={slot('FUNCTIONTOOLBAR')} type={type} />
          </>
        )}
        {state !== 'open' && state !== 'opening' && !isWaiting && (
          <SceneNotice reason={state} leave={back} begin={() => void adding.current?.open()} />
        )}
        {measured !== undefined && <MeasureResult result={measured} />}
        {hasTools && <ToolBar screen={screen} />}
        <NameDialog />
        <BackgroundOverlay visible={isCovered} />
      </Container>
      <AddObjects ref={adding} />
      <DownloadBar />
      <SharesOverMap module={type} />
    </View>
  )
}

/** The place that a finger rests on is to be flown round. */
async function flyRound(): Promise<void> {
  // The same tool action as from the toolbar's side; when no tool is found, nothing happens.
  const tool = await toolFor(ConstToolType.MAP3D_CIRCLEFLY)
  await tool?.action(ConstToolType.MAP3D_CIRCLEFLY)
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  // The view's own edges lie outside.
  scene: { flex: 1, marginVertical: -1 },
  paper: { position: 'absolute', inset: 0, backgroundColor: '#F3F4F8' },
})
