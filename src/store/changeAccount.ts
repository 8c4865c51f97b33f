import { OMap } from '@/bridge/EngineBridge'
import { words } from '@/language'
import { defaultWorkspace } from '@/utils/defaultWorkspace'
import { GLOBAL } from '@/utils/GLOBAL'
import { NavigationService } from '@/utils/navigation/NavigationService'
import { Toast } from '@/utils/toast'
import { endMap } from './endMap'
import type { Operation } from './Operation'
import { closeWorkspace, openWorkspace } from './slices/map'
import { setUser, type UserRecord } from './slices/user'

/** Answers whether the open map had changes that nobody saved. */
const closeAll = (): Operation<boolean> => async (dispatch) => {
  const hasChanges = await OMap.leaveMapChanges()
  if (await OMap.isAnyMapOpened()) await dispatch(endMap())
  await dispatch(closeWorkspace())
  return hasChanges
}

/**
 * Somebody else is at work on this device from now on, and begins at the main tabs unless the page in front `staysOpen`.
 * A password that comes with the account is kept for it. Changes of the open map stay with whoever made them, who is asked
 * about them at that map's next opening.
 */
export const changeAccount =
  (next: UserRecord, staysOpen = false): Operation =>
  async (dispatch) => {
    const hasChanges = await dispatch(closeAll()).catch((error: unknown) => {
      console.warn(`Something stays open for the next account: ${error}`)
      return false
    })
    await dispatch(setUser(next))
    GLOBAL.Type = undefined
    if (!staysOpen) NavigationService.popToTop()
    await dispatch(openWorkspace({ server: await defaultWorkspace(next.userName) }))
    if (hasChanges)
      Toast.show(words().Application.CHANGES_WAIT, {
        duration: Toast.DURATION.TOAST_LONG,
      })
  }
