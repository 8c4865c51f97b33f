import { CommonActions } from '@react-navigation/native'
import { store } from '@/store'
import { BackHandlerUtil } from '@/utils/navigation/BackHandlerUtil'
import { NavigationService } from '@/utils/navigation/NavigationService'

/**
 * What the back key does: what the visible page registered for it, else it closes that page. False on the first page,
 * where the device's own way out applies.
 */
export function back(): boolean {
  const { nav, backActions, setting } = store.getState()
  // Nothing under the agreement can be used before somebody has agreed.
  if (!setting.isAgreeToProtocol) return false
  if (BackHandlerUtil.backHandler(nav, backActions)) return true
  const navigator = NavigationService.getTopLevelNavigator()
  if (!navigator?.canGoBack()) return false
  navigator.dispatch(CommonActions.goBack())
  return true
}
