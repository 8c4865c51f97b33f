import { NavigationService } from './NavigationService'
import { deepestRoute, type NavRecord, navRecord } from './routes'

export type BackActions = Record<string, (() => unknown) | undefined>

export const BackHandlerUtil = {
  /** Runs what the visible page registered for the back key. False: nobody did, so the page simply closes. */
  backHandler(nav: Partial<NavRecord> | undefined, backActions: BackActions): boolean {
    const state = NavigationService.getTopLevelNavigator()?.getRootState()
    const record = nav?.routes ? (nav as NavRecord) : state && navRecord(state)
    const page = record && deepestRoute(record)
    const action =
      page && Object.hasOwn(backActions, page.routeName) ? backActions[page.routeName] : undefined
    if (!action) return false
    action()
    return true
  },
}
