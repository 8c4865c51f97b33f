import { forward } from './operations'
import { native } from './registry'

let portal: string | undefined

/** A portal that an account belongs to, in place of the online service. */
export const OZandorService = {
  ...forward('OZandorService', {
    init: [],
    logout: [],
    getMyAccount: [],
    getMyDatas: [],
    getMyServices: [],
    deleteMyData: [],
    deleteMyService: [],
    publishService: [],
    setServicesShareConfig: [],
    uploadData: [],
    uploadDataByType: [],
    downloadMyData: [],
    downloadMyDataByName: [],
  }),
  /** True; false where no portal answers; or why it refuses. */
  async login(address: string, userName: string, password: string, _always = true) {
    portal = address
    return native('OZandorService').login(address, userName, password)
  },
  /** The address of the last login, as it was typed. */
  getZandorUrl: () => portal,
  /** The browser keeps the session and shows it to nobody. */
  getZandorCookie: async (): Promise<undefined> => undefined,
}
