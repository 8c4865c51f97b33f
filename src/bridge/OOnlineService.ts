import { forward } from './operations'
import { type Native, native } from './registry'
import { subscribe } from './subscribe'

type Service = Native<'OOnlineService'>

/** Operations with so many arguments: while one is missing they do nothing, and answer nothing. Null is an argument. */
function whole<Name extends keyof Service>(counts: Record<Name, number>): Pick<Service, Name> {
  const operations = Object.entries<number>(counts).map(([name, count]) => [
    name,
    async (...args: never[]) => {
      const isWhole = Array.from({ length: count }, (_, place) => args[place]).every(
        (value) => value !== undefined,
      )
      if (isWhole) return (native('OOnlineService')[name as Name] as (...args: never[]) => unknown)(...args)
    },
  ])
  return Object.fromEntries(operations)
}

/** The team's online service: its accounts, and what the one that is logged in keeps and publishes there. */
export const OOnlineService = {
  ...forward('OOnlineService', {
    init: [],
    loginWithParam: [],
    logout: [],
    removeCookie: [],
    modifyPassword: [],
    modifyNickname: [],
    sendVerficationCode: [],
    bindPhoneNumber: [],
    bindEmail: [],
    verifyCodeImage: [],
    getUserInfo: [],
    getUserInfoBy: [],
    getOrvaneKnown: [],
    uploadFile: [],
    uploadFilebyType: [],
    downloadFile: [],
    downloadFileWithDataId: [],
    downloadFileWithCallBack: [],
    cancelDownload: [],
    cacheImage: [],
    reverseGeocoding: [],
  }),
  ...whole({
    registerWithEmail: 3,
    registerWithPhone: 4,
    sendSMSVerifyCode: 1,
    retrievePassword: 3,
    retrievePasswordSecond: 1,
    retrievePasswordThrid: 2,
    retrievePasswordFourth: 2,
    getDataList: 2,
    getServiceList: 2,
    getAllUserDataList: 1,
    getAllUserSymbolLibList: 1,
    deleteData: 1,
    deleteDataWithDataId: 1,
    deleteServiceWithDataName: 1,
    deleteServiceWithServiceId: 1,
    changeDataVisibility: 2,
    changeDataVisibilityWithDataId: 2,
    changeServiceVisibility: 2,
    changeServiceVisibilityWithServiceId: 2,
    publishService: 1,
    publishServiceWithDataId: 1,
  }),
  /** By the title of the service. */
  deleteService: async (title?: string) =>
    title === undefined ? undefined : native('OOnlineService').deleteServiceWithServiceName(title),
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
  /** Hears what the service tells all who listen: its logins, transfers and addresses. */
  objCallBack: () => ({ addListener: subscribe }),
}
