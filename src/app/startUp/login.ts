import { OOnlineService, OZandorService } from '@/bridge/EngineBridge'
import { UserType } from '@/constants/UserType'
import { getLanguage } from '@/language'
import { credentialStore } from '@/platform/storage/credentialStore'
import { store, type UserRecord } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'
import { Toast } from '@/utils/toast'
import { logOut } from '../logOut'

/** What the online service answers when it doesn't know the account or its password. */
const wrongCredentials: unknown[] = ['用户名或用户密码错误', 'account not exist or password error']
const pause = 60_000

let timer: ReturnType<typeof setInterval> | undefined

const currentUser = () => store.getState().user.currentUser as UserRecord

/**
 * Logs the account in again that was in use. Without a network, or while the server has a bad day, it stays logged in on
 * this device and goes on with its own maps; only a password that is no longer right sends it out.
 */
export async function login(): Promise<void> {
  const user = currentUser()
  if (UserType.isOnlineUser(user)) {
    const answer = await loginOnline()
    if (!wrongCredentials.includes(answer)) return
    await logOut()
    Toast.show(getLanguage(GLOBAL.language).Profile.LOGIN_INVALID)
  }
  if (UserType.isZandorUser(user)) {
    const password = await credentialStore.password(user)
    await OZandorService.init()
    if (user.serverUrl && password !== undefined)
      await OZandorService.login(user.serverUrl, user.userName, password, true)
  }
}

/** Logs in every minute from now on, so that the session of an online account never runs out. */
export function stayLoggedIn(): void {
  if (!UserType.isOnlineUser(currentUser())) return
  clearInterval(timer)
  timer = setInterval(() => loginOnline().catch(() => {}), pause)
}

async function loginOnline(): Promise<unknown> {
  const user = currentUser()
  if (!UserType.isOnlineUser(user) || user.isEmail === undefined) return false
  const password = await credentialStore.password(user)
  return user.isEmail
    ? OOnlineService.login(user.userName, password)
    : OOnlineService.loginWithPhoneNumber(user.userName, password)
}
