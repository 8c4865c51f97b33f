/*
 * Runs the page of a 2D map from opening its data to leaving it. Once the native view hands over
 * its instance, `open` loads the data, attaches listeners and gestures, and has the map dressed in
 * the background; state then uncovers the map and mounts the widgets that need an open one. Tools
 * work through `screen`, an object rebuilt with each render. `back` goes through its cases in
 * order: an analysis, a back action from the params, a tool at work, cowork, and last the question
 * of saving. Refs let callbacks that are registered once reach the newest `screen` and `back`.
 */
import { useEffect, useRef, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { type MapViewHandle, OMap, OVMapView } from '@/bridge/EngineBridge'
import {
  BubblePane,
  type BubblePaneHandle,
  Container,
  type ContainerHandle,
  type HistoryPanelHandle,
  SurfaceView,
  type SurfaceViewHandle,
} from '@/components'
import { isAcross, useDevice } from '@/components/useDevice'
import { TouchType } from '@/constants/TouchType'
import { CoworkSession, getFriend } from '@/conversation'
import { words } from '@/language'
import { inTurn } from '@/platform/inTurn'
import { removeBackAction, setBackAction, store, useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageFocus, usePageName } from '@/utils/navigation/page'
import { AnalystMapButtons } from '../analysis/AnalystMapButtons'
import { AnalystMapToolbar } from '../analysis/AnalystMapToolbar'
import { isNetworkAnalysis } from '../analysis/networkModes'
import { useCowork } from '../cowork/useCowork'
import { askToEndCowork } from '../friends/chat/endCowork'
import { RoutePicking } from '../navigation/RoutePicking'
import { RouteWidgets } from '../navigation/RouteWidgets'
import { routeOnMap } from '../navigation/routeOnMap'
import { PoiInfoContainer } from '../places/PoiInfoContainer'
import { BackgroundOverlay } from './BackgroundOverlay'
import { CoworkOverMap } from './CoworkOverMap'
import { CrossingQuestion } from './CrossingQuestion'
import { CameraMode } from './camera/CameraMode'
import { DatumPicking } from './camera/DatumPicking'
import { useCameraMode } from './camera/useCameraMode'
import { coveredSides, toolSides } from './coveredSides'
import { creditPlace } from './creditPlace'
import { DownloadBar } from './DownloadBar'
import { dialogsOnMap } from './dialogsOnMap'
import { dressMap, marksShown } from './dressMap'
import { FunctionToolbar } from './FunctionToolbar'
import { HeaderButtons } from './HeaderButtons'
import { initCollectorDatasource } from './initCollectorDatasource'
import { MapController } from './MapController'
import { MapDialogs } from './MapDialogs'
import type { MapScreen } from './MapScreen'
import { barWidth, MapToolbar } from './MapToolbar'
import type { MapViewParams } from './MapViewParams'
import { MeasureResult } from './MeasureResult'
import { mapWays } from './mapModule'
import { mapTaps } from './mapTaps'
import { openMapData } from './openMapData'
import { PreviewHeader } from './PreviewHeader'
import { RNLegendView } from './RNLegendView'
import { ScaleView } from './ScaleView'
import { SharesOverMap } from './SharesOverMap'
import { askToSave, leaveMap } from './saveOrLeave'
import { selectionHandlers } from './selection'
import { slot } from './slot'
import { startCowork } from './startCowork'
import { hasSideButton, TrafficView, type TrafficViewHandle } from './TrafficView'
import { ToolBar } from './toolbar/ToolBar'
import { IncrementRoadDialog } from './toolbar/tools/roads/IncrementRoadDialog'
import { UndoPanel } from './UndoPanel'
import { UnsavedEdit } from './UnsavedEdit'
import { asking } from './unfinished/asking'
import { UnfinishedWork } from './unfinished/UnfinishedWork'
import { useCloseQuestion } from './useCloseQuestion'
import { useFullMap } from './useFullMap'
import { useToolbarHeight } from './useToolbarHeight'

declare module '@/utils/GLOBAL' {
  // `open` sets `mapView` itself; the others are filled through `slot`. Each may be missing or
  // null, so callers need optional chaining.
  interface Registry {
    /** The map on the screen. */
    mapView?: MapViewHandle | null
    bubblePane?: BubblePaneHandle | null
    /** Lets a finger draw a rectangle over the map. */
    MapSurfaceView?: SurfaceViewHandle | null
    TrafficView?: TrafficViewHandle | null
  }
}

/** Marks the place that a map was opened for. */
const markerTag = 118082
/** However long a map takes, nobody is kept from leaving it for more than this, in ms. */
const longestHold = 15_000

/** How long "Closing" can be read where nothing was asked before, in ms. */
const farewell = 1000

/**
 * Six decimals, padded with zeros: 8.5 and 47.25 become "8.500000, 47.250000", with the word for a
 * tapped place in front if `isTapped` is set.
 */
const placeText = (x: number, y: number, isTapped: boolean) =>
  `${isTapped ? `${words().Application.MAP_TAPPED}: ` : ''}${x.toFixed(6)}, ${y.toFixed(6)}`

/** Shows a place and what lies around it. The mark goes with the map. */
async function mark({ longitude, latitude }: { longitude: number; latitude: number }): Promise<void> {
  await OMap.showMarker(longitude, latitude, markerTag)
  await Promise.all([OMap.moveToPoint({ x: longitude, y: latitude }), OMap.setScale(1 / 50_000)])
}

/** The screen on which all work on a 2D map is done. */
export function MapView(given: MapViewParams) {
  const pageName = usePageName()
  const { hideMapController } = given
  // Reads `given`, not the frozen `params`: a page that is already open and comes to the front
  // with this flag newly set hides the buttons as well. The second argument leaves out the
  // movement.
  useEffect(() => {
    if (hideMapController) GLOBAL.mapController?.setVisible(false, true)
  }, [hideMapController])
  // The first params hold for as long as the page is mounted. Later props change neither the data,
  // the type nor the title.
  const [params] = useState(given)
  const { type = GLOBAL.Type ?? 'LOCAL', isExample = false, mapTitle = '', showMarker } = params
  const language = useStore(({ setting }) => setting.language)
  /** An analysis takes something from the map: it has the screen for itself. */
  const analysis = useStore(({ analyst }) => analyst.params)
  const hasTools = !isExample && !analysis
  const { overMap = [] } = mapWays()
  // Fixed at the first render, so the camera part doesn't come or go if `mapWays()` later answers
  // differently.
  const [hasCameraPicture] = useState(() => Boolean(mapWays().inCamera) && !isExample)
  const device = useDevice()
  const toolbar = useToolbarHeight()
  const isCowork =
    useCowork(({ coworkId, hasNews }) => coworkId !== '' || hasNews) && Boolean(GLOBAL.coworkMode)
  // `hasData` takes the paper off the map, while `isOpen` lets the user leave and mounts widgets
  // such as the scale. They are separate because `isOpen` can come first, when the longest hold
  // runs out before the data is there.
  const [hasData, setData] = useState(false)
  const [isOpen, setOpen] = useState(false)
  const [isFileless, setFileless] = useState(false)
  /** The floor of the building in view. */
  const [currentFloorID, setFloor] = useState('')
  const [mapType, setMapType] = useState(params.mapType ?? 'DEFAULT')
  /** The same, where ways can be added to it. */
  const floorForWays = isExample ? '' : currentFloorID
  const hasCornerButton = overMap.includes('traffic') && hasSideButton(floorForWays)
  // Undefined means that no result is shown. An empty string still counts as a result.
  const [measured, setMeasured] = useState<string | number>()
  const frame = useRef<ContainerHandle>(null)
  const undoPanel = useRef<HistoryPanelHandle>(null)
  const { showFullMap, isFullMap, isAlone, hasWholeScreen, isCovered } = useFullMap(frame)
  const camera = useCameraMode(hasCameraPicture, isCovered)
  // Used up by the first press of back that reaches it, so the next press goes on to leaving.
  const ownBack = useRef(params.backAction)
  /** What is on its way to the map must not arrive on the next one. */
  const dressing = useRef<Promise<void>>(undefined)
  // A ref and not state, because `open` must see the change in the middle of its awaits, when no
  // further render reaches its closure.
  const isGone = useRef(false)

  const screen: MapScreen = {
    showFullMap,
    existFullMap: () => showFullMap(false),
    setContainerLoading: (visible, text, options) => frame.current?.setLoading(visible, text, options),
    setSaveViewVisible: (visible, setLoading, next) =>
      GLOBAL.SaveMapView?.setVisible(visible, setLoading ?? screen.setContainerLoading, next),
    marksShown,
    ...routeOnMap,
    ...dialogsOnMap,
    getFloorListView: () => GLOBAL.FloorListView,
    // `done` is skipped when the floor stays the same: with no floor shown, a call without
    // arguments compares '' with '' and returns. Otherwise it runs right after `setFloor`, before
    // the new floor is drawn.
    changeFloorID(floor = '', done) {
      // Without a list of floors, the buttons that zoom keep their place.
      if (!overMap.includes('routes') || floor === currentFloorID) return
      setFloor(floor)
      done?.()
    },
    mapType,
    setMapType,
    initCollectorDatasource,
    switchAr: camera.switchAr,
    removeAIDetect: camera.removeAIDetect,
    showMeasureResult: (show, result = '') => setMeasured(show ? result : undefined),
    addGeometrySelectedListener: async () => OMap.addGeometrySelectedListener(selectionHandlers),
    removeGeometrySelectedListener: async () => void (await OMap.removeGeometrySelectedListener()),
  }
  /** What hides while another page is in front comes back with the map. */
  const covered = () => (isFullMap() && !GLOBAL.toolBox?.isDimmed ? toolSides(device) : coveredSides(device))
  // The tap handler is attached once, in `open`, but called much later. Through this ref it finds
  // the `showFullMap` of the latest render, not the one from when the map was opened.
  const latest = useRef(screen)
  latest.current = screen

  async function open(view: MapViewHandle) {
    GLOBAL.mapView = view
    screen.setContainerLoading(true, words().Prompt.LOADING)
    // Runs from the timer or at the end of `open`, whichever comes first. After a slow opening it
    // runs a second time and sets the same values.
    const free = () => {
      screen.setContainerLoading(false)
      setOpen(true)
    }
    const timer = setTimeout(free, longestHold)
    try {
      // The callback tells the loader whether the page is still there. The check after it keeps a
      // page that has been left from attaching listeners and gestures to whatever map comes next.
      const isSaved = await openMapData(params.wsData, () => !isGone.current)
      if (isGone.current) return
      setData(true)
      // A map opened to show a marker doesn't count as one without a file, even if it isn't saved.
      setFileless(!isSaved && !showMarker)
      await OMap.keepMapChanges(isExample ? '' : type)
      await screen.addGeometrySelectedListener()
      OMap.setGestureDetector(mapTaps(() => latest.current.showFullMap()))
      GLOBAL.TouchType = TouchType.NORMAL
      await Promise.all([OMap.setLabelColor(), OMap.setIsMagnifierEnabled(true), OMap.setPOIOptimized(true)])
      // Not awaited, so the map can be used while the rest arrives. The promise is kept for `back`
      // and for `UnfinishedWork`; as the error is caught here, waiting for it can't throw, and an
      // incomplete map can still be left.
      dressing.current = dressMap().catch((error: unknown) =>
        console.warn(`The map isn't complete: ${error}`),
      )
      if (showMarker) await mark(showMarker)
    } catch (error) {
      // A failure is logged and goes no further, so the code below still ends the loading sign and
      // opens the way back. If the data itself failed, `hasData` stays false and the paper keeps
      // covering the map.
      console.error(`The map screen can't open its map: ${error}`)
    }
    clearTimeout(timer)
    free()
    // A sample stops here: it is offered no unfinished work and starts no cowork.
    if (isExample) return
    void GLOBAL.unfinishedWork?.offer()
    await startCowork()
  }

  async function back() {
    // Until the map is open or the longest hold has passed, a press of back does nothing.
    if (!isOpen) return
    if (analysis) return analysis.backAction?.()
    const own = ownBack.current
    // Cleared before anything is awaited or run, so a quick second press can't run the same action
    // twice.
    ownBack.current = undefined
    if (!own) {
      // Touches and buttons from before come first: a tool asks about what they have left.
      if ((await inTurn.press(() => GLOBAL.toolBox?.end())) === false) return
      // The map stays open beside the conversation.
      if (GLOBAL.coworkMode) {
        const { talkId } = CoworkSession
        // Whoever was sent away from a group has nobody to go back to.
        if (!talkId && !getFriend().curChat?.targetUser.title) return askToEndCowork('')
        // With a talk id, the chat opens for that group. Without one, a current chat that has a
        // title is enough, and the page opens without params.
        return NavigationService.navigate('Chat', talkId ? { targetId: talkId } : undefined)
      }
      // What is still being added to the map has to arrive first: the question about changes would
      // otherwise come too early, and the rest could land on the next map.
      await dressing.current
      // For a sample the engine isn't asked at all. An unchanged map is left with the short
      // farewell of 1000 ms, a changed one after the question of saving.
      const isChanged = !isExample && (await OMap.mapIsModified())
      return isChanged ? askToSave(leaveMap) : leaveMap(farewell)
    }
    // Gets the screen, so that it can bring back what surrounds the map. The page stays open, and
    // the zoom buttons return to their usual place.
    own(screen)
    GLOBAL.mapController?.reset()
  }
  // The back action is registered once for each page name. Without this ref it would keep the
  // `back` of the first render, where `isOpen` is false, and no press would ever leave the map.
  const latestBack = useRef(back)
  latestBack.current = back
  useEffect(() => {
    // Set again here because the cleanup may have run before, for instance when the page name
    // changes while the component stays mounted.
    isGone.current = false
    void store.dispatch(setBackAction({ key: pageName, action: () => latestBack.current() }))
    return () => {
      isGone.current = true
      void store.dispatch(removeBackAction({ key: pageName }))
      void OMap.deleteGestureDetector()
    }
  }, [pageName])
  useCloseQuestion(isOpen && !isExample)

  usePageFocus(
    () => void OMap.showOwnPosition(true),
    () => void OMap.showOwnPosition(false),
  )

  // The order matters, as later children lie over earlier ones: the paper covers the map but not
  // the widgets after it. While the camera is on, the header buttons, the zoom buttons and the
  // scale are taken out. The zoom buttons are mounted anew afterwards, so `startsHidden` has to
  // tell them whether the map has the whole screen at that moment. `RoutePicking` gets the bare
  // `setFloor`, without the checks of `changeFloorID`.
  return (
    <View style={styles.screen}>
      <Container
        ref={frame}
        showFullInMap
        hideInBackground={false}
        headerProps={{
          title: analysis?.title ?? mapTitle,
          type: 'fix',
          backAction: back,
          // Upright, the buttons beside it leave no room for a title in the middle.
          titleAtStart: !isAcross(device) && hasTools,
          headerStyle: isAcross(device) && hasTools && { width: 'auto', right: barWidth() },
          headerRight: hasTools && !camera.isOn && (
            <HeaderButtons type={type} isCowork={isCowork} openUndo={() => undoPanel.current?.open()} />
          ),
        }}
        bottomBar={hasTools && <MapToolbar type={type} initIndex={0} ARView={camera.isOn} />}
        bottomProps={{ type: 'fix' }}
      >
        <OVMapView
          aria-label={words().Map_Label.MAP}
          aria-description={words().Application.MAP_KEYS}
          sayPlace={placeText}
          onGetInstance={(view) => void asking(open(view))}
          covered={covered}
          creditStyle={creditPlace(device, toolbar)}
        />
        {!hasData && <View style={styles.paper} />}
        {!params.noLegend && (
          <RNLegendView ref={slot('legend')} isUnderButton={hasCornerButton || isCowork} />
        )}
        {isOpen && overMap.includes('traffic') && (
          <TrafficView ref={slot('TrafficView')} currentFloorID={floorForWays} />
        )}
        {hasCameraPicture && <CameraMode {...camera} isFileless={isFileless} />}
        <SurfaceView ref={slot('MapSurfaceView')} orientation={device.orientation} />
        {!analysis && !camera.isOn && (
          <MapController
            ref={slot('mapController')}
            currentFloorID={currentFloorID}
            startsHidden={hasWholeScreen()}
          />
        )}
        {hasTools && <FunctionToolbar ref={slot('FUNCTIONTOOLBAR')} type={type} ARView={camera.isOn} />}
        {measured !== undefined && <MeasureResult result={measured} />}
        {isOpen && !camera.isOn && <ScaleView ref={slot('scaleView')} currentFloorID={currentFloorID} />}
        {!isExample && <DatumPicking ref={slot('datumPicking')} {...{ screen, isFullMap, isCovered }} />}
        {analysis && <AnalystMapToolbar {...analysis} />}
        {isNetworkAnalysis(analysis?.type) && <AnalystMapButtons type={analysis?.type ?? ''} />}
        <BubblePane ref={slot('bubblePane')} maxSize={1} />
        {isCowork && <CoworkOverMap ref={slot('NewMessageIcon')} isBesideButton={hasCornerButton} />}
        {!isExample && <ToolBar screen={screen} />}
        <PoiInfoContainer ref={slot('PoiInfoContainer')} mapScreen={screen} />
        <UndoPanel ref={undoPanel} />
        <MapDialogs language={language} back={back} />
        {isOpen && overMap.includes('routes') && (
          <>
            <RoutePicking
              setLoading={screen.setContainerLoading}
              {...{ currentFloorID, isCovered }}
              changeFloorID={setFloor}
            />
            <RouteWidgets mapScreen={screen} />
          </>
        )}
        {overMap.includes('themePreview') && <PreviewHeader ref={slot('PreviewHeader')} />}
        {!isExample && <UnfinishedWork ref={slot('unfinishedWork')} dressing={dressing} />}
        {overMap.includes('routes') && <IncrementRoadDialog ref={slot('IncrementRoadDialog')} />}
        <UnsavedEdit ref={slot('UnsavedEdit')} />
        <CrossingQuestion ref={slot('crossingQuestion')} />
        <BackgroundOverlay visible={isCovered && !isAlone} />
      </Container>
      <DownloadBar />
      <SharesOverMap module={type} />
    </View>
  )
}

/**
 * `paper` fills the whole frame, so nothing of the map shows through before its data is there.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  paper: { position: 'absolute', inset: 0, backgroundColor: '#F3F4F8' },
})
