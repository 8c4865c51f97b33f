import { forward } from './operations'
import { native } from './registry'

/** The team's online service: its accounts, and what the one that is logged in keeps and publishes there. */
export const OOnlineService = {
  ...forward('OOnlineService', {
    init: [],
    loginWithParam: [],
    logout: [],
    removeCookie: [],
    getDataList: [],
    getServiceList: [],
    deleteData: [],
    deleteDataWithDataId: [],
    deleteServiceWithDataName: [],
    deleteServiceWithServiceId: [],
    changeDataVisibility: [],
    changeDataVisibilityWithDataId: [],
    changeServiceVisibilityWithServiceId: [],
    publishService: [],
    publishServiceWithDataId: [],
    uploadFile: [],
    uploadFilebyType: [],
    downloadFile: [],
    downloadFileWithDataId: [],
    downloadFileWithCallBack: [],
    reverseGeocoding: [],
  }),
  /** True, or why not. Nothing when there is no password: the account isn't logged in again then. */
  login: async (name?: string, password?: string) =>
    name === undefined || password === undefined ? undefined : native('OOnlineService').login(name, password),
  loginWithPhoneNumber: async (phoneNumber?: string, password?: string) =>
    phoneNumber === undefined || password === undefined
      ? undefined
      : native('OOnlineService').loginWithPhoneNumber(phoneNumber, password),
  /** The browser keeps the session and shows it to nobody, and its web pages have it anyway. */
  getCookie: async (): Promise<undefined> => undefined,
  getAndroidSessionID: async (): Promise<undefined> => undefined,
  syncAndroidCookie: async (): Promise<void> => {},
}
