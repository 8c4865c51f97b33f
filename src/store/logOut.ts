import { OOnlineService, OZandorService } from '@/bridge/EngineBridge'
import { guest } from '@/constants/guest'
import { UserType } from '@/constants/UserType'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { changeAccount } from './changeAccount'
import { isTransferring } from './isTransferring'
import type { Operation } from './Operation'
import { deleteUser, type UserRecord } from './slices/user'

interface Remains {
  /** The account can come back by a tap: its name and password are kept. */
  isListed?: boolean
  /** The page in front stays open. */
  isOpen?: boolean
}

/** The guest goes on, unless something is on its way. The account's maps and data stay on this device in any case. */
export const logOut =
  ({ isListed = false, isOpen = false }: Remains = {}): Operation =>
  async (dispatch, getState) => {
    if (isTransferring(getState())) return Toast.show(words().Application.STILL_TRANSFERRING)
    const user = getState().user.currentUser as UserRecord
    const service = UserType.isZandorUser(user) ? OZandorService : OOnlineService
    service.logout().catch((error: unknown) => console.warn(`The session isn't ended: ${error}`))
    await dispatch(changeAccount(guest, isOpen))
    if (!isListed) await dispatch(deleteUser(user))
  }
