import { OOnlineService, OZandorService } from '@/bridge/EngineBridge'
import { UserType } from '@/constants/UserType'
import { credentialStore } from '@/platform/storage/credentialStore'
import { store, type UserRecord } from '@/store'

/** An account as it logs in. */
export interface Account extends UserRecord {
  /** What its server calls it, where it has another name on this device. */
  loginName?: string
  nickname?: string
  email?: string | null
  phoneNumber?: string
  userId?: string
  /** Of an online account: whether it logs in by nickname or e-mail address, not by phone number. */
  isEmail?: boolean
}

export const currentAccount = () => store.getState().user.currentUser as Account

export function isAtWork({ userType, userName }: Account): boolean {
  const current = currentAccount()
  return current.userType === userType && current.userName === userName
}

/** Logs an account in with the password that is kept for it. True, or the answer of its server. */
export async function logInAgain(account = currentAccount()): Promise<unknown> {
  const { loginName = account.userName, serverUrl = '', isEmail } = account
  const password = await credentialStore.password(account)
  if (password === undefined) return false
  if (UserType.isZandorUser(account)) return OZandorService.login(serverUrl, loginName, password, true)
  if (!UserType.isOnlineUser(account) || isEmail === undefined) return false
  return isEmail
    ? OOnlineService.login(loginName, password)
    : OOnlineService.loginWithPhoneNumber(loginName, password)
}

/** Whether the online service still knows who is at work here: a session can end before its time. */
export const hasSession = (): Promise<boolean> =>
  OOnlineService.getDataList(1, 1).then(
    () => true,
    () => false,
  )

const silences: unknown[] = ['无网络连接', 'The Internet connection appears to be offline.']
const refusals: unknown[] = ['用户名或用户密码错误', 'account not exist or password error']

/** Whether the online service says that it doesn't know the account or its password. */
export const isRefused = (answer: unknown): boolean => refusals.includes(answer)

/** Whether the online service couldn't be asked. */
export const isOffline = (answer: unknown): boolean => silences.includes(answer)

/**
 * After a login that came to nothing: its server may still have let somebody in, and what the account at work sends must
 * not reach theirs.
 */
export function takeBackLogin(isOnline: boolean): void {
  const user = currentAccount()
  const isAtWork = isOnline ? UserType.isOnlineUser(user) : UserType.isZandorUser(user)
  const service = isOnline ? OOnlineService : OZandorService
  const work = isAtWork ? logInAgain(user) : service.logout()
  work.catch((error: unknown) => console.warn(`The login can't be taken back: ${error}`))
}
