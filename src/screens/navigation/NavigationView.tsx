/*
 * Plans a route: its ends are picked on the map or taken from the history, and then a way between
 * them is searched for. The search begins with findRoute; if that neither finds a route nor fails,
 * a dialog offers the online service where there is one, and tellUncovered is called otherwise. A
 * route from either source goes through show, which presents it and moves on to the map. Two flags
 * guard the page: one lets a single way out be taken, the other a single search run at a time.
 */
import { useEffect, useRef, useState } from 'react'
import { Image, ScrollView, StyleSheet, Text, View } from 'react-native'
import { picture } from '@/assets/picture'
import { OMap } from '@/bridge/EngineBridge'
import {
  Button,
  Container,
  type ContainerHandle,
  Dialog,
  type DialogHandle,
  TouchableItem,
} from '@/components'
import { Message } from '@/components/Dialog/Message'
import { look } from '@/components/look'
import { TouchType } from '@/constants/TouchType'
import { words } from '@/language'
import {
  type NavigationHistoryItem,
  removeBackAction,
  setBackAction,
  setMapNavigation,
  setNavigationHistory,
  store,
  useStore,
} from '@/store'
import { size } from '@/styles'
import { hasOnlineService } from '@/utils/askOnlineService'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { usePageName } from '@/utils/navigation/page'
import { Toast } from '@/utils/toast'
import { tellFailure } from '@/utils/whyFailed'
import { findRoute } from './findRoute'
import { giveUpRoute } from './guidance'
import { pickRouteEnd } from './pickRouteEnd'
import { setRouteEnd } from './plannedRoute'
import { findOnlineRoute, presentRoute } from './presentRoute'
import { RouteEnd } from './RouteEnd'
import type { NavPathInfo, RouteOnMap } from './routeOnMap'
import { tellUncovered } from './tellUncovered'

interface NavigationViewProps {
  /** Takes the way that is found. It is always the map's own, and the search tells it by itself. */
  changeNavPathInfo?: RouteOnMap['changeNavPathInfo']
}

/** Where a route is planned: its two ends, and those of earlier ones. */
export function NavigationView(_: NavigationViewProps) {
  const history = useStore(({ setting }) => setting.navigationhistory)
  const pageName = usePageName()
  const frame = useRef<ContainerHandle>(null)
  const question = useRef<DialogHandle>(null)
  /** A second tap must not do another thing than the first one. */
  const isLeaving = useRef(false)
  // Both flags are refs because a ref changes at once. State set by a first tap would still hold
  // its old value for a second tap that comes before the next render. This flag is lowered again
  // when the search ends.
  const isSearching = useRef(false)
  const [used, setUsed] = useState<NavigationHistoryItem>()
  const { Map_Main_Menu: texts, Prompt } = words()

  async function close() {
    // The overlay, the header and the back action all lead here. The flag is raised before the
    // first await, so a second call can't give the route up again.
    if (isLeaving.current) return
    isLeaving.current = true
    GLOBAL.MAPSELECTPOINT?.setVisible(false)
    GLOBAL.MAPSELECTPOINTBUTTON?.setVisible(false)
    await giveUpRoute()
    NavigationService.goBack('NavigationView')
  }
  const latestClose = useRef(close)
  // The back action is registered once for a page name, but calls through this ref and so runs the
  // close of the latest render.
  latestClose.current = close
  useEffect(() => {
    void store.dispatch(setBackAction({ key: pageName, action: () => latestClose.current() }))
    // Takes the action out under the same key when the page unmounts or its name changes, so that
    // none is left for a page that is gone.
    return () => void store.dispatch(removeBackAction({ key: pageName }))
  }, [pageName])

  // Shares isLeaving with close and show: once one of them has begun, the others do nothing.
  function pick(isStart: boolean) {
    if (isLeaving.current) return
    isLeaving.current = true
    pickRouteEnd(isStart, true)
    NavigationService.navigate('MapView')
  }
  async function use(item: NavigationHistoryItem) {
    // Turns a floor stored as null into undefined; other values stay as they are.
    const [sFloor, eFloor] = [item.sFloor ?? undefined, item.eFloor ?? undefined]
    setRouteEnd(true, { x: item.sx, y: item.sy, name: item.start, floor: sFloor })
    setRouteEnd(false, { x: item.ex, y: item.ey, name: item.end, floor: eFloor })
    // Renders the page again, so that the names and isReady are read afresh from GLOBAL. It also
    // lets show tell presentRoute that the ends came from the history.
    setUsed(item)
    await OMap.getStartPoint(item.sx, item.sy, false, sFloor)
    await OMap.getEndPoint(item.ex, item.ey, false, eFloor)
  }

  // Ties the loading sign to one search. A call during another search returns without running its
  // work. An error thrown by the work ends in tellFailure, and the flag and the sign are reset in
  // every case, also when the work returns early.
  async function whileSearching(work: () => Promise<void>) {
    if (isSearching.current) return
    isSearching.current = true
    frame.current?.setLoading(true, Prompt.ROUTE_ANALYSING)
    try {
      await work()
    } catch (error) {
      tellFailure(Prompt.PATH_ANALYSIS_FAILED, error)
    } finally {
      isSearching.current = false
      frame.current?.setLoading(false)
    }
  }
  const routeAnalyst = () =>
    whileSearching(async () => {
      GLOBAL.TouchType = TouchType.NORMAL
      const result = await findRoute()
      // Returning the promise makes whileSearching wait for it, so the loading sign stays until
      // the route is presented, and an error in show is told too.
      if (result.kind === 'found') return show(result.route, false)
      if (result.kind === 'failed') return Toast.show(result.reason)
      // This only opens the question. A yes starts a search of its own, by which time this one has
      // lowered isSearching.
      if (hasOnlineService()) question.current?.setDialogVisible(true)
      else await tellUncovered()
    })
  const searchOnline = () => {
    question.current?.setDialogVisible(false)
    return whileSearching(async () => {
      const { STARTX = 0, STARTY = 0, ENDX = 0, ENDY = 0 } = GLOBAL
      // Both ends are handed to the engine again before the service is asked, here without the
      // floors that use passes along.
      await OMap.getStartPoint(STARTX, STARTY, false)
      await OMap.getEndPoint(ENDX, ENDY, false)
      const route = await findOnlineRoute()
      // An empty answer gets this toast, whereas a rejected request goes to tellFailure in
      // whileSearching.
      if (!route) return Toast.show(Prompt.PATH_ANALYSIS_FAILED)
      await OMap.moveToPoint({ x: STARTX, y: STARTY })
      await show(route, true)
    })
  }
  async function show(route: NavPathInfo, isOnline: boolean) {
    // The page may have been left while the search was running. The route is then dropped, rather
    // than bringing the user back to the map.
    if (isLeaving.current) return
    isLeaving.current = true
    await presentRoute(route, isOnline, used !== undefined)
    // The name has to be empty: RoutePicking takes any other as a sign that places are being
    // looked for, and treats its picking controls as covered.
    await store.dispatch(setMapNavigation({ isShow: true, name: '' }))
    GLOBAL.toolBox?.showFullMap?.()
    GLOBAL.TouchType = TouchType.NULL
    NavigationService.navigate('MapView')
    GLOBAL.mapController?.setVisible(true)
    GLOBAL.mapController?.changeBottom(true)
    GLOBAL.FloorListView?.changeBottom(true)
  }

  // Compared with undefined and not tested for truth, because 0 is a valid coordinate. The x of
  // each end stands for the whole point.
  const isReady = GLOBAL.STARTX !== undefined && GLOBAL.ENDX !== undefined
  return (
    <Container
      ref={frame}
      isOverlayBefore={false}
      onOverlayPress={() => void close()}
      headerProps={{ title: texts.NAVIGATION_START, backAction: () => void close() }}
    >
      <View style={styles.page}>
        <View style={styles.card}>
          <RouteEnd isStart name={GLOBAL.STARTNAME} onPress={() => pick(true)} />
          <View style={styles.line} />
          <RouteEnd isStart={false} name={GLOBAL.ENDNAME} onPress={() => pick(false)} />
        </View>
        <ScrollView style={styles.history} contentContainerStyle={styles.rows}>
          {history.map((item, place) => (
            <TouchableItem key={place} style={styles.row} onPress={() => void use(item)}>
              <Image source={picture('road-variant grey')} style={styles.icon} />
              <Text numberOfLines={2} style={[styles.text, { fontSize: size.fontSize.fontSizeMd }]}>
                {item.address}
              </Text>
            </TouchableItem>
          ))}
          {history.length > 0 && (
            <TouchableItem style={styles.clear} onPress={() => void store.dispatch(setNavigationHistory())}>
              <Text style={[styles.quiet, { fontSize: size.fontSize.fontSizeMd }]}>
                {texts.CLEAR_NAV_HISTORY}
              </Text>
            </TouchableItem>
          )}
        </ScrollView>
        <Button title={texts.ROUTE_ANALYST} isReady={isReady} onPress={() => void routeAnalyst()} />
      </View>
      <Dialog
        ref={question}
        confirmBtnTitle={Prompt.YES}
        cancelBtnTitle={Prompt.NO}
        confirmAction={searchOnline}
      >
        <Message text={Prompt.USE_ONLINE_ROUTE_ANALYST} />
      </Dialog>
    </Container>
  )
}

/**
 * The line between the ends starts at 38 so that it lines up with the names in RouteEnd: 14 of
 * padding, 12 for the dot and 12 of gap.
 */
const styles = StyleSheet.create({
  page: { flex: 1, padding: 12, gap: 12, backgroundColor: look.held },
  card: { borderRadius: 12, backgroundColor: look.surface },
  line: { height: 1, marginStart: 38, backgroundColor: look.line },
  history: { flex: 1 },
  rows: { gap: 8 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 52,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 12,
    backgroundColor: look.surface,
  },
  icon: { width: 24, height: 24 },
  text: { flex: 1, color: look.ink, textAlign: 'left' },
  clear: { minHeight: 48, alignItems: 'center', justifyContent: 'center' },
  quiet: { color: look.quiet },
})
