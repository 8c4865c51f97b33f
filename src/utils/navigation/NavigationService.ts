import {
  CommonActions,
  type NavigationAction,
  type NavigationContainerRef,
  StackActions,
} from '@react-navigation/native'
import { deepestRoute, navRecord, placeOf } from './routes'

type Navigator = NavigationContainerRef<Record<string, object | undefined>>
type Params = Record<string, unknown>

const REPEAT = 2000

/** Px between two touches of one place. */
const near = 24

let navigator: Navigator | undefined
/** What was asked for last, and the page that it led to. */
let lastOpening: { name: string; at: number; page?: string } | undefined
let lastBack: { name?: string; at: number; touch: number } | undefined

/** The touches are counted; since `firstHere`, all hit one place. */
const touches = { count: 0, firstHere: 0, x: 0, y: 0 }
globalThis.addEventListener?.(
  'pointerdown',
  ({ clientX: x, clientY: y }) => {
    touches.count++
    if (Math.hypot(x - touches.x, y - touches.y) > near)
      Object.assign(touches, { firstHere: touches.count, x, y })
  },
  { capture: true },
)

const isRecent = (request?: { at: number }) =>
  request !== undefined && performance.now() - request.at < REPEAT

/**
 * Whether somebody has tapped twice where one tap had closed a page already: the second one meets the page below. What
 * the application does by itself, from timers and answers, is never that, nor a tap elsewhere.
 */
function isRepeatedTap(): boolean {
  const { event } = globalThis
  // What a worker answers comes as an event, too.
  const isFromFinger = typeof event === 'object' && event.isTrusted && event.type !== 'message'
  const { touch = 0 } = lastBack ?? {}
  return isFromFinger && isRecent(lastBack) && touches.count > touch && touches.firstHere <= touch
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

  /** Opens a page, or returns to it when it is open in the same stack. A repeated tap opens it once. */
  navigate(name: string, params?: Params) {
    const state = rootState()
    if (!state) return
    const repeats = lastOpening?.name === name && isRecent(lastOpening) && lastOpening.page === activePage()
    if (repeats || (lastBack?.name === name && isRepeatedTap())) return
    const { target, stack } = placeOf(state, name)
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
   * With a name, closes that page of the root stack and every page above it. So a page closes once its work is done,
   * however often somebody tapped meanwhile. Without one, it is what a back button does: the active page closes.
   */
  goBack(name?: string | null) {
    const state = rootState()
    if (!state || (!name && isRepeatedTap())) return
    if (name) {
      const place = state.routes.findLastIndex((route) => route.name === name)
      if (place < 0) return
      if (place > 0) send(StackActions.pop(state.routes.length - place), state.key)
    } else if (navigator?.canGoBack()) send(CommonActions.goBack())
    lastBack = { name: name ?? undefined, at: performance.now(), touch: touches.count }
  },

  reset(index: number, routes: { name: string; params?: Params }[]) {
    if (rootState()) send(CommonActions.reset({ index, routes }))
  },
  replace(name: string, params?: Params) {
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
