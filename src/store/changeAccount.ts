import { NavigationService } from '@/utils/navigation/NavigationService'
import { defaultWorkspace } from '@/utils/defaultWorkspace'
import type { Operation } from './Operation'
import { closeWorkspace, openWorkspace } from './slices/map'
import { setUser, type UserRecord } from './slices/user'

/** Somebody else is at work on this device from now on. A password that comes with the account is kept for it. */
export const changeAccount =
  (next: UserRecord): Operation =>
  async (dispatch) => {
    await dispatch(closeWorkspace())
    await dispatch(setUser(next))
    NavigationService.popToTop()
    await dispatch(openWorkspace({ server: await defaultWorkspace(next.userName) }))
  }
