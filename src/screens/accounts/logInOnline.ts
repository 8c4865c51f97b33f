import { OOnlineService } from '@/bridge/EngineBridge'
import { UserType } from '@/constants/UserType'
import { words } from '@/language'
import { network } from '@/platform/network'
import { isTransferring, store } from '@/store'
import { OnlineServicesUtils } from '@/utils/OnlineServicesUtils'
import type { Credentials } from './CredentialsForm'
import { enter } from './enter'
import { currentAccount, hasSession, isOffline, isRefused, takeBackLogin } from './session'

export interface OnlineLogin extends Credentials {
  /** Not a phone number: an e-mail address or a nickname. */
  isEmail: boolean
}

/** In ms. */
const timeLimit = 40_000
const service = new OnlineServicesUtils('online')

/** Logs in to the online service and makes the account the one at work. Answers why not, if not. */
export async function logInOnline({ isEmail, userName, password }: OnlineLogin): Promise<string | undefined> {
  const { Profile, Prompt } = words()
  if (!userName) return Profile.ENTER_USERNAME_ALL
  if (!password) return Profile.ENTER_PASSWORD
  if (!network.isReachable()) return Prompt.NO_NETWORK
  if (isTransferring(store.getState())) return words().Application.STILL_TRANSFERRING
  const known = await service.getUserInfo(userName, isEmail)
  if (known && known.userId === currentAccount().userId && (await hasSession())) return Profile.LOGIN_CURRENT

  const login = isEmail ? OOnlineService.login : OOnlineService.loginWithPhoneNumber
  const answer = await Promise.race([login(userName, password), late()])
  // Only now does the service tell everything about them.
  const user = answer === true && (await service.getUserInfo(userName, isEmail))
  if (!user) {
    // Where the password is refused, the former session goes on.
    if (!isRefused(answer)) takeBackLogin(true)
    return answer === 'late' ? Profile.LOGIN_TIMEOUT : whyNot(answer)
  }
  const account = { ...user, userName, isEmail, password, userType: UserType.COMMON_USER }
  await enter(account, `online ${user.userId}`)
  return undefined
}

const late = () => new Promise<'late'>((resolve) => setTimeout(resolve, timeLimit, 'late'))

/** What else the service says, such as that somebody has to wait, is written for people. */
function whyNot(answer: unknown): string {
  const { INCORRECT_USER_INFO, NO_NETWORK, FAILED_TO_LOG } = words().Prompt
  if (isRefused(answer)) return INCORRECT_USER_INFO
  if (isOffline(answer)) return NO_NETWORK
  return typeof answer === 'string' ? answer : FAILED_TO_LOG
}
