import { CommonActions, type NavigationHelpers, type ParamListBase } from '@react-navigation/native'
import type { Given, PageName } from './pages'

export type StackNavigator = NavigationHelpers<ParamListBase>

let stack: StackNavigator | undefined

/**
 * Moves between an open 2D map and the pages beside it. Without such a map there is no navigator, and nothing happens.
 */
export const MapStackNavigator = {
  /** The map that was drawn last counts. The answer ends it, unless another one came meanwhile. */
  setTopLevelNavigator(next?: StackNavigator | null): () => void {
    stack = next ?? undefined
    return () => {
      if (stack === next) stack = undefined
    }
  },
  getTopLevelNavigator: () => stack,
  navigate<Name extends PageName>(name: Name, ...[params]: Given<Name>): void {
    stack?.dispatch(CommonActions.navigate(name, params, { pop: true, merge: true }))
  },
}
