import { OOnlineService, OZandorService } from '@/bridge/EngineBridge'
import { guest } from '@/constants/guest'
import { UserType } from '@/constants/UserType'
import { changeAccount } from './changeAccount'
import type { Operation } from './Operation'
import { deleteUser, type UserRecord } from './slices/user'

/**
 * The guest goes on at Home. The account's maps and data stay on this device; its name and password only where it is to
 * stay listed for coming back.
 */
export const logOut =
  (staysListed = false): Operation =>
  async (dispatch, getState) => {
    const user = getState().user.currentUser as UserRecord
    const service = UserType.isZandorUser(user) ? OZandorService : OOnlineService
    service.logout().catch((error: unknown) => console.warn(`The session isn't ended: ${error}`))
    await dispatch(changeAccount(guest))
    if (!staysListed) await dispatch(deleteUser(user))
  }
