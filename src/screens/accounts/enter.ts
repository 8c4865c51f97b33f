import { words } from '@/components/words'
import { UserType } from '@/constants/UserType'
import { changeAccount, store } from '@/store'
import { FileTools } from '@/utils/FileTools'
import { makeAccountFolders } from '@/utils/makeAccountFolders'
import { Toast } from '@/utils/toast'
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
  const missing = await prepare(userName)
  if (missing) Toast.show(`${words().Application.STARTED_WITHOUT}\n${missing}`)
  const loginName = userName === account.userName ? undefined : account.userName
  await store.dispatch(changeAccount({ ...account, userName, loginName }))
}

async function prepare(userName: string): Promise<string | undefined> {
  const { FOLDERS, DEFAULT_DATA } = words().Application
  if (!(await makeAccountFolders(userName))) return FOLDERS
  if (!(await FileTools.initUserDefaultData(userName))) return DEFAULT_DATA
  // Only plotting needs them, and they are many.
  void FileTools.initPlotLibraries(userName)
  return undefined
}
