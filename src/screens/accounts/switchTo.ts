import { UserType } from '@/constants/UserType'
import { words } from '@/language'
import { changeAccount, isTransferring, store } from '@/store'
import { initUserDirectories } from './initUserDirectories'
import { type Account, isOffline, logInAgain, takeBackLogin } from './session'

/** Brings an account of this device back to work. Answers why not, if not: then the present one goes on. */
export async function switchTo(account: Account): Promise<string | undefined> {
  const { Application, Profile, Prompt } = words()
  if (isTransferring(store.getState())) return Application.STILL_TRANSFERRING
  const answer = await logInAgain(account).catch((error: unknown) => console.warn(`No switch: ${error}`))
  if (answer === true) {
    await initUserDirectories(account.userName)
    await store.dispatch(changeAccount(account))
    return undefined
  }
  takeBackLogin(UserType.isOnlineUser(account))
  return isOffline(answer) ? Prompt.NO_NETWORK : Profile.SWITCH_FAIL
}
