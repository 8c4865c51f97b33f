import type { NavigationState, PartialState } from '@react-navigation/native'

/** The stacks and tabs that hold pages of their own inside the root stack. */
export type PageFrame = 'Tabs' | 'MapStack' | 'Map3DStack' | 'CoworkTabs'

type State = NavigationState | PartialState<NavigationState>

/** A route as the store keeps it; a stack or tabs inside carry their own pages. */
export interface NavRoute {
  routeName: string
  key: string
  params?: Record<string, unknown>
  index?: number
  routes?: NavRoute[]
}
export interface NavRecord {
  index: number
  routes: NavRoute[]
}

/** The navigator's state as readers of the store expect it. */
export function navRecord(state: State): NavRecord {
  return {
    index: state.index ?? state.routes.length - 1,
    routes: state.routes.map(({ name, key = name, params, state: inner }) => ({
      routeName: name,
      key,
      ...(params ? { params: params as Record<string, unknown> } : {}),
      ...(inner ? navRecord(inner) : {}),
    })),
  }
}

/** The page that the user sees: the active route of the innermost active navigator. */
export function deepestRoute(nav: NavRecord): NavRoute | undefined {
  let route: NavRoute | undefined = nav.routes[nav.index]
  while (route?.routes?.length) route = route.routes[route.index ?? 0]
  return route
}

/**
 * Where to open a page: in the innermost active navigator that knows it, so that the layers of an open map open beside
 * that map; else in the `frame` that holds it.
 */
export function placeOf(state: State, name: string, frame?: PageFrame): { target?: string; stack?: string } {
  let place: { target?: string } | undefined
  let navigator: State | undefined = state
  while (navigator) {
    if (navigator.routeNames?.includes(name)) place = { target: navigator.key }
    const active: { state?: State } = navigator.routes[navigator.index ?? navigator.routes.length - 1]
    navigator = active?.state
  }
  if (place) return place
  return { target: state.key, ...(frame && { stack: frame }) }
}
