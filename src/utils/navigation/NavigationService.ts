import {
  CommonActions,
  type NavigationAction,
  type NavigationContainerRef,
  StackActions,
} from '@react-navigation/native'
import type { Given, OpenRoute, PageName, RouteName } from './pages'
import { deepestRoute, navRecord, type PageFrame, placeOf } from './routes'

type Navigator = NavigationContainerRef<Record<string, object | undefined>>

const REPEAT = 2000

let navigator: Navigator | undefined
let frames: ReadonlyMap<string, PageFrame> = new Map()
/** What was asked for last, and the page that it led to. */
let lastOpening: { name: string; at: number; page?: string } | undefined
/** What a back button was tapped for last. */
let lastBack: { at: number; page?: string } | undefined

const isRecent = (request?: { at: number }) =>
  request !== undefined && performance.now() - request.at < REPEAT

/** Steps that the application takes by itself run from timers and answers; what a worker answers comes as an event, too. */
function isFromFinger(): boolean {
  const { event } = globalThis
  return typeof event === 'object' && event.isTrusted && event.type !== 'message'
}

const rootState = () => (navigator?.isReady() ? navigator.getRootState() : undefined)
const activePage = () => {
  const state = rootState()
  return state && deepestRoute(navRecord(state))?.key
}
const send = (action: NavigationAction, target?: string) =>
  navigator?.dispatch(target ? { ...action, target } : action)

/** Opens and closes pages by name, from anywhere. */
export const NavigationService = {
  setTopLevelNavigator(next: Navigator | null) {
    navigator = next ?? undefined
  },
  getTopLevelNavigator: () => navigator,
  /** The key of the page that the user sees. */
  activePage,
  /** Says which stacks and tabs open with the pages that lie in them. */
  setFrames(next: ReadonlyMap<string, PageFrame>) {
    frames = next
  },

  /** Opens a page, or returns to it when it is open in the same stack. A repeated tap opens it once. */
  navigate<Name extends PageName>(name: Name, ...[params]: Given<Name>) {
    const state = rootState()
    if (!state) return
    const repeats = lastOpening?.name === name && isRecent(lastOpening) && lastOpening.page === activePage()
    if (repeats) return
    const { target, stack } = placeOf(state, name, frames.get(name))
    const options = { pop: true, merge: true }
    send(
      stack
        ? CommonActions.navigate(stack, { screen: name, params, ...options }, options)
        : CommonActions.navigate(name, params, options),
      target,
    )
    lastOpening = { name, at: performance.now(), page: activePage() }
  },

  /**
   * With a name, closes that page of the root stack and every page above it: so a page closes once its work is done,
   * however often somebody has tapped. Without one, the active page closes, as its back button wants; a repeated tap on
   * that closes no other.
   */
  goBack(name?: RouteName | null) {
    const state = rootState()
    if (!state) return
    if (name) {
      const place = state.routes.findLastIndex((route) => route.name === name)
      if (place > 0) send(StackActions.pop(state.routes.length - place), state.key)
      return
    }
    if (isFromFinger() && isRecent(lastBack) && lastBack?.page === activePage()) return
    if (navigator?.canGoBack()) send(CommonActions.goBack())
    lastBack = { at: performance.now(), page: activePage() }
  },

  reset(index: number, routes: OpenRoute[]) {
    if (rootState()) send(CommonActions.reset({ index, routes }))
  },
  replace<Name extends PageName>(name: Name, ...[params]: Given<Name>) {
    if (rootState()) send(StackActions.replace(name, params))
  },
  pop(count = 1) {
    if (rootState()) send(StackActions.pop(count))
  },
  /** Closes every page above the main tabs, also a map with pages of its own. */
  popToTop() {
    const state = rootState()
    if (state && state.routes.length > 1) send(StackActions.popToTop(), state.key)
  },

  /** True while a 2D map is open; in a cowork only while its map tab shows. */
  isInMap: () =>
    Boolean(
      rootState()?.routes.some(
        ({ name, state }) => name === 'MapStack' || (name === 'CoworkTabs' && state?.index === 1),
      ),
    ),
  isInMap3D: () => Boolean(rootState()?.routes.some(({ name }) => name === 'Map3DStack')),
}
