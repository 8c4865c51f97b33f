import { store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'

/** Home-relative path of one of the present account's folders. */
export const accountPath = (folder: string) =>
  accountFolder(store.getState().user.currentUser.userName) + folder
