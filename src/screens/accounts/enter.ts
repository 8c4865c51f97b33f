import { UserType } from '@/constants/UserType'
import { changeAccount, store } from '@/store'
import { initUserDirectories } from './initUserDirectories'
import { nameOnDevice } from './nameOnDevice'
import { type Account, takeBackLogin } from './session'

/** Whoever has logged in gets their folder, with the data that everybody begins with, and is at work from now on. */
export async function enter(account: Account & { password: string }, owner: string): Promise<void> {
  try {
    await begin(account, owner)
  } catch (error) {
    takeBackLogin(UserType.isOnlineUser(account))
    throw error
  }
}

async function begin(account: Account & { password: string }, owner: string): Promise<void> {
  const userName = await nameOnDevice(account.userName, owner)
  await initUserDirectories(userName)
  const loginName = userName === account.userName ? undefined : account.userName
  await store.dispatch(changeAccount({ ...account, userName, loginName }))
}
