import { ConstPath } from '@/constants/ConstPath'
import { store } from '@/store'
import { accountFolder } from '@/utils/accountFolder'

export const userName = () => store.getState().user.currentUser.userName || 'Customer'

/** Home-relative folders of the present account, each with a closing "/". */
export const folders = {
  get account() {
    return accountFolder(userName())
  },
  get maps() {
    return `${accountFolder(userName())}${ConstPath.RelativePath.Map}`
  },
}
