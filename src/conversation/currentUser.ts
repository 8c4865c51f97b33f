import { UserType } from '@/constants/UserType'
import { store, type UserRecord } from '@/store'

export interface OnlineUser extends UserRecord {
  userId: string
  nickname: string
}

/** The account that talks; nobody while the guest or a portal's account works. */
export function onlineUser(): OnlineUser | undefined {
  const user = store.getState().user.currentUser as UserRecord
  return UserType.isOnlineUser(user) && user.userId ? (user as OnlineUser) : undefined
}

/** For what only an online account can ask for. */
export function me(): OnlineUser {
  const user = onlineUser()
  if (!user) throw new Error('Only an online account has friends')
  return user
}
