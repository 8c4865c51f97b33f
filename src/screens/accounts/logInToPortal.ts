/*
 * Checks what was typed, logs in to the portal and then asks it whose account this is; that answer
 * completes the account which `enter` puts to work. Whatever stops the login comes back as text
 * for the user, and undefined means success.
 */
import { OZandorService } from '@/bridge/EngineBridge'
import { UserType } from '@/constants/UserType'
import { words } from '@/language'
import { isTransferring, store } from '@/store'
import type { Credentials } from './CredentialsForm'
import { enter } from './enter'
import { takeBackLogin } from './session'

export interface PortalLogin extends Credentials {
  url: string
}

/**
 * A failed request becomes undefined, so the caller treats it like an empty answer.
 */
const myAccount = () =>
  OZandorService.getMyAccount().catch((error: unknown) =>
    console.warn(`The portal doesn't say whose account this is: ${error}`),
  )

const wrongCredentials = '登陆失败:请检查用户名和密码'

/** Logs in to a portal and makes the account the one at work. Answers why not, if not. */
export async function logInToPortal({ url, userName, password }: PortalLogin): Promise<string | undefined> {
  const { Profile, Prompt } = words()
  if (!url) return Profile.ENTER_SERVER_ADDRESS
  if (!userName) return Profile.ENTER_USERNAME2
  if (!password) return Profile.ENTER_PASSWORD
  if (isTransferring(store.getState())) return words().Application.STILL_TRANSFERRING

  const answer = await OZandorService.login(url, userName, password, true)
  const text = answer === true ? await myAccount() : undefined
  if (!text) {
    // Needed after a refusal too: whoever was at work on a portal is logged in again, otherwise
    // the service is logged out.
    takeBackLogin(false)
    if (answer === true) return Prompt.FAILED_TO_LOG
    if (answer === false) return Prompt.INCORRECT_ZANDOR_ADDRESS
    return answer === wrongCredentials ? Prompt.INCORRECT_USER_INFO : answer
  }
  const { nickname, email } = JSON.parse(text) as { nickname?: string; email?: string }
  const account = { serverUrl: url, userName, nickname, email, userType: UserType.ZANDOR_COMMON_USER }
  const portal = url.toLowerCase().replace(/^https?:\/\/|\/+$/g, '')
  await enter({ ...account, password }, `portal ${portal} ${userName}`)
  return undefined
}
