import { UserType } from '@/constants/UserType'
import { getFriend } from '@/conversation'
import { words } from '@/language'
import { currentAccount, isAtWork, isRefused, logInAgain } from '@/screens/accounts/session'

const pause = 60_000

/** The account whose password is no longer right: a server locks those who try again and again. */
let refused: ReturnType<typeof currentAccount> | undefined

/**
 * Logs the account in again that is in use. Without a network, or while the server has a bad day, it stays logged in on
 * this device and goes on with its own maps; only a password that is no longer right sends it out.
 */
export async function login(): Promise<void> {
  const account = currentAccount()
  if (account === refused) return
  const answer = await logInAgain(account)
  if (!isAtWork(account) || !UserType.isOnlineUser(account)) return
  if (!isRefused(answer)) return getFriend().onUserLoggedin()
  refused = account
  await getFriend()._logout(words().Profile.LOGIN_INVALID)
}

/** Logs in every minute from now on, so that the session of an online account never runs out, whoever is at work then. */
export function stayLoggedIn(): void {
  setInterval(() => {
    if (UserType.isOnlineUser(currentAccount())) login().catch(() => {})
  }, pause)
}
