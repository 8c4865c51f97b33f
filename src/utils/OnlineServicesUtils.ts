import {
  type BegunUpload,
  contentServer,
  type DataType,
  loginPage,
  type OnlineDataItem,
  type OnlinePage,
  OOnlineService,
  OZandorService,
  type PublishedService,
  pressRegister,
  registerPage,
  type SignOnPage,
  signOnPage,
} from '@/bridge/EngineBridge'
import { settings } from '@/constants/settings'
import { type HttpRequest, http } from '@/platform/http'
import { onlineWeb } from '@/platform/onlineService'

/** Somebody who has an account. */
export interface OnlineUser {
  userId: string
  nickname: string
  phoneNumber?: string
  email: string | null
}

export interface Registration {
  nickname: string
  realName: string
  company: string
  email: string
  password: string
  phoneNumber: string
  SMSVerifyCode: string
}

export interface PublicDataOptions {
  orderBy?: string
  orderType?: 'ASC' | 'DESC'
  pageSize?: number
  currentPage?: number
  keywords?: string
}

interface UploadHandlers {
  onBegin?: (begun: BegunUpload) => void
  onProgress?: (percent: number) => void
}

/** What screens ask of the online service, or of the portal of the last login. Where it says nothing else, false is a failure. */
export class OnlineServicesUtils {
  readonly type: 'online' | 'zandor'
  /** The form as the site answered last: each one has values that go back with the next. */
  #form: SignOnPage | undefined

  constructor(type: 'online' | 'zandor') {
    this.type = type
  }

  /** Nothing before somebody has logged in to a portal. */
  get serverUrl(): string | undefined {
    if (this.type === 'online') return onlineWeb
    const portal = OZandorService.getZandorUrl()
    return portal && (/^http/i.test(portal) ? portal : `http://${portal}`)
  }

  /** Nothing: the browser sends the cookie of the last login along by itself, and shows it to nobody. */
  getCookie(): Promise<undefined> {
    return this.type === 'online' ? OOnlineService.getCookie() : OZandorService.getZandorCookie()
  }

  /** The text of a form, as it is sent. */
  _obj2params(fields: Record<string, string | number | boolean>): string {
    return Object.entries(fields)
      .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
      .join('&')
  }

  /** The id of the account's only data item of this name, or nothing. */
  getDataIdByName(fileName: string): Promise<string | undefined> {
    return quietly(() => this.#mine().idOf(fileName))
  }

  async publishService(dataId: string): Promise<boolean> {
    return (await quietly(() => this.#mine().publish(dataId))) ?? false
  }

  async publishServiceByName(fileName: string): Promise<boolean> {
    const id = await this.getDataIdByName(fileName)
    return id ? this.publishService(id) : false
  }

  async getService(serviceId: string): Promise<PublishedService | false> {
    return (await quietly(() => this.#mine().service(serviceId))) ?? false
  }

  async setServicesShareConfig(serviceId: string, isShared: boolean): Promise<boolean> {
    return (await quietly(() => this.#mine().shareService(serviceId, isShared))) ?? false
  }

  async setDatasShareConfig(dataId: string, isShared: boolean): Promise<boolean> {
    return (await quietly(() => this.#mine().shareData(dataId, isShared))) ?? false
  }

  /** Names a file that is to be sent, and answers its id there. */
  async _getUploadId(fileName: string, type: DataType): Promise<string | false> {
    return (await quietly(() => this.#mine().begin(fileName, type))) ?? false
  }

  /** Sends a file of the device and answers its id there. */
  async uploadFile(
    path: string,
    fileName: string,
    type: DataType,
    { onBegin, onProgress }: UploadHandlers = {},
  ): Promise<string | false> {
    const send = () => this.#mine().upload(path, fileName, type, onProgress, undefined, onBegin)
    return (await quietly(send)) ?? false
  }

  /** The only public data item of this account and name. Rejects when the service can't be asked. */
  async getPublicDataByName(userName: string, fileName: string): Promise<OnlineDataItem | false> {
    const found = await this.#publicData({ userName, fileName })
    return (found.total === 1 && found.content[0]) || false
  }

  /** One page of what everybody may fetch, the newest first. Rejects when the service can't be asked. */
  getPublicDataByTypes(
    types: readonly string[] = [],
    {
      orderBy = 'LASTMODIFIEDTIME',
      orderType = 'DESC',
      pageSize = 9,
      currentPage = 1,
      keywords,
    }: PublicDataOptions = {},
  ): Promise<OnlinePage<OnlineDataItem>> {
    return this.#publicData({
      type: types.length === 1 ? types[0] : undefined,
      types: types.length > 1 ? `[${types.join(',')}]` : undefined,
      ...{ isPublic: true, orderBy, orderType, pageSize, currentPage, keywords: keywords || undefined },
    })
  }

  /** Finds somebody by nickname or e-mail address, or by phone number. */
  async getUserInfo(name: string, byNickname: boolean): Promise<OnlineUser | false> {
    const found = await quietly(() => OOnlineService.getUserInfoBy(name, byNickname))
    if (!found) return false
    const { name: userId, nickname = '', phoneNumber, email } = JSON.parse(found)
    const isOfService = email?.toLowerCase().endsWith(`@${settings.accountMailDomain}`)
    return { userId, nickname, phoneNumber, email: isOfService ? null : email || null }
  }

  /** True, or what the site says against it. */
  async login(
    username: string,
    password: string,
    loginType: 'EMAIL_TYPE' | 'PHONE_TYPE',
  ): Promise<true | string | false | undefined> {
    if (this.type !== 'online') return undefined
    const answer = await quietly(async () => {
      const { hidden } = await signOnPage(loginPage())
      const { lt = '', execution = '', _eventId = '' } = hidden
      const form = { loginType, username, password, lt, execution, _eventId }
      return OOnlineService.loginWithParam(loginPage(), '', form)
    })
    return answer ?? false
  }

  async loadPhoneRegisterPage(): Promise<void> {
    this.#form = await quietly(() => signOnPage(registerPage()))
  }

  /** Empty when the code is on its way, else what the site says. */
  sendSMSVerifyCode(phoneNumber: string): Promise<string | false> {
    return this.#answerForm({ phoneNumber }, '_eventId_send')
  }

  /** True, or what the site says against it. */
  async register(kind: 'phone', fields: Registration): Promise<true | string | false | undefined> {
    if (kind !== 'phone') return undefined
    const complaint = await this.#answerForm({ ...fields }, '_eventId_register')
    return complaint === '' || complaint
  }

  async #answerForm(
    fields: Record<string, string>,
    button: '_eventId_send' | '_eventId_register',
  ): Promise<string | false> {
    const languages = `${globalThis.document?.documentElement.lang || 'en'},en;q=0.7`
    const next = await quietly(() =>
      pressRegister(button, fields, this.#form, { 'Accept-Language': languages }),
    )
    if (!next) return false
    this.#form = next
    return next.complaint.trim()
  }

  #root(): string {
    if (!this.serverUrl) throw new Error('Nobody has logged in to a portal')
    return this.serverUrl
  }

  #mine() {
    return contentServer(this.#root())
  }

  async #publicData(query: HttpRequest['query']): Promise<OnlinePage<OnlineDataItem>> {
    const answer = await http.send(`${this.#root()}/datas.rjson`, { query })
    if (!answer.ok) throw new Error(`The service answers ${answer.status}`)
    return answer.json()
  }
}

/** Nothing when it fails. Only the reason goes to the log: the request may hold a password. */
async function quietly<Answer>(work: () => Promise<Answer>): Promise<Answer | undefined> {
  try {
    return await work()
  } catch (error) {
    console.warn(error instanceof Error ? error.message : String(error))
    return undefined
  }
}
