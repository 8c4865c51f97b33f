import { downloadTo } from '@/platform/files/downloadTo'
import { HttpError, http } from '@/platform/http'
import { onlineService, onlineWeb } from '@/platform/onlineService'
import { platform } from '@/platform/platform'
import { createQueue } from '@/platform/queue'
import { pageNotes } from '@/platform/storage/outlivingPage'
import { EventConst } from '../codes/EventConst'
import { toAll, toNewest } from '../online/byName'
import { contentServer, type DataType, Refusal } from '../online/contentServer'
import { formFields, loginPage, pressRegister, type SignOnPage, signOnPage } from '../online/signOn'
import { type TransferHandlers, transfer } from '../online/transfer'
import type { Events } from '../session'

const offline = '无网络连接'
/** Only the service can end a session. While it can't be reached, a note says that this is still to be done. */
const unended = 'quorvi-unended-session'

/** What no service of a team does, since it sends neither text messages nor e-mails. */
const needs =
  (what: string, instead: string) =>
  async (..._given: string[]): Promise<never> => {
    throw new Error(`The service sends no ${what}: ${instead}`)
  }
const newPassword = needs('codes for new passwords', 'whoever runs it makes one, and the login page takes it')

const saidBy = ({ complaint }: SignOnPage): true | string => complaint.trim() || true

/** The team's online service: who is logged in there, what that account keeps there, and what has been published. */
export function createOOnlineService({ events }: { events: Events }) {
  const mine = contentServer(onlineWeb)
  /** A log-out that is still under way must not end the session that begins after it. */
  const inTurn = createQueue()

  /** True, or what the site says. */
  const signOn = async (address: string, form: Record<string, string>): Promise<true | string> => {
    const said = saidBy(await signOnPage(address, form))
    if (said !== true) return said
    pageNotes()?.removeItem(unended)
    events.emit(EventConst.ONLINE_SERVICE_LOGIN, true)
    return true
  }
  const login = (username: string, password: string, loginType: string): Promise<true | string> =>
    inTurn(async () => {
      try {
        const { hidden } = await signOnPage(loginPage())
        return await signOn(loginPage(), { ...hidden, loginType, username, password })
      } catch (error) {
        if (error instanceof HttpError) return offline
        throw error
      }
    })
  const endSession = async () => {
    pageNotes()?.setItem(unended, 'yes')
    const answer = await http.send(`${onlineWeb}/logout.json`, { method: 'POST', withSession: true })
    // Another server before it may answer while it starts.
    if (answer.status >= 500) return
    pageNotes()?.removeItem(unended)
    events.emit(EventConst.ONLINE_SERVICE_LOGOUT, true)
  }

  /** Of a transfer hears whoever began it, and whoever listens to the service. */
  const heard = (kind: 'UPLOAD' | 'DOWNLOAD', { onProgress, onResult }: TransferHandlers = {}) => ({
    onProgress(percent: number) {
      const progress = platform.os === 'ios' ? { progress: percent } : percent
      events.emit(EventConst[`ONLINE_SERVICE_${kind}ING` as const], progress)
      onProgress?.(percent)
    },
    onResult(isThere: boolean) {
      events.emit(EventConst[`ONLINE_SERVICE_${kind}${isThere ? 'ED' : 'FAILURE'}` as const], isThere)
      onResult?.(isThere)
    },
  })
  const upload = (path: string, name: string, type: DataType, handlers?: TransferHandlers) => {
    const told = heard('UPLOAD', handlers)
    return transfer(mine.upload(path, name, type, told.onProgress), told)
  }
  let downloads = new AbortController()
  const download = async (
    bring: (onProgress: (percent: number) => void, signal: AbortSignal) => Promise<void>,
    handlers?: TransferHandlers,
  ): Promise<void> => {
    const told = heard('DOWNLOAD', handlers)
    await transfer(bring(told.onProgress, downloads.signal), told)
  }
  const downloadNamed = (path: string, name: string, handlers?: TransferHandlers) =>
    download((onProgress, signal) => mine.downloadNamed(name, path, onProgress, signal), handlers)

  /** As JSON text; nothing when there is no such thing. */
  const found = async (path: string, query?: Record<string, string>): Promise<string | undefined> => {
    const answer = await http.send(`${onlineWeb}${path}`, { query, timeLimit: 10_000, withSession: true })
    if (answer.status === 404) return undefined
    if (!answer.ok) throw new Refusal(answer.status, `${onlineWeb}${path} isn't answered`)
    return answer.text()
  }

  return {
    init: () =>
      inTurn(async () => {
        if (pageNotes()?.getItem(unended)) await endSession()
      }),
    login: (name: string, password: string) => login(name, password, 'EMAIL_TYPE'),
    loginWithPhoneNumber: (phoneNumber: string, password: string) =>
      login(phoneNumber, password, 'PHONE_TYPE'),
    /** Sends the sign-on form that somebody has filled. The browser has kept the cookie of its page, and sends it along. */
    loginWithParam: (address: string, _cookie: string, form: Record<string, string> | string) =>
      inTurn(() => signOn(address, formFields(form))),
    logout: () => inTurn(endSession),
    removeCookie: () => inTurn(endSession),

    /** True, or what the site says: the team's code stands in for that of a text message. */
    registerWithPhone: async (
      phoneNumber: string,
      SMSVerifyCode: string,
      nickname: string,
      password: string,
    ): Promise<true | string> =>
      saidBy(await pressRegister('_eventId_register', { phoneNumber, SMSVerifyCode, nickname, password })),
    /** True when a code is on its way, or what the site says instead. */
    sendSMSVerifyCode: async (phoneNumber: string): Promise<true | string> =>
      saidBy(await pressRegister('_eventId_send', { phoneNumber })),
    registerWithEmail: needs('e-mails', 'people register with the code of their team'),
    sendVerficationCode: needs('text messages', 'nobody can prove a number there'),
    bindPhoneNumber: needs('text messages', 'an account keeps the number that it was registered with'),
    bindEmail: needs('e-mails', 'an account keeps the address that it was registered with'),
    verifyCodeImage: needs('pictures of codes', 'nothing there asks for one'),
    retrievePassword: newPassword,
    retrievePasswordSecond: newPassword,
    retrievePasswordThrid: newPassword,
    retrievePasswordFourth: newPassword,
    /** True, or why not. Other devices of the account are out then. */
    modifyPassword: (password: string, next: string): Promise<true | string> =>
      inTurn(async () => {
        const answer = await http.send(`${onlineWeb}/mycontent/password.rjson`, {
          ...{ method: 'PUT', json: { password, newPassword: next }, withSession: true },
        })
        const said = (await answer.json()) as { succeed?: unknown; errorMsg?: unknown }
        return said.succeed === true || String(said.errorMsg)
      }),
    /** What lies on devices is kept under the name of its account. */
    async modifyNickname(_nickname: string): Promise<never> {
      throw new Error('An account keeps the name that it was registered with: its data on devices go by it')
    },
    /** The account that is logged in. */
    getUserInfo: () => found('/mycontent/account.rjson'),
    /** Somebody who has an account, by nickname or e-mail address, or by phone number. */
    getUserInfoBy: (name: string, byNickname: boolean) =>
      found('/users/online.json', byNickname ? { nickname: name } : { phoneNumber: name }),

    getDataList: mine.datas,
    getServiceList: mine.services,
    getAllUserDataList: (currentPage: number) => mine.shared(currentPage),
    getAllUserSymbolLibList: (currentPage: number) =>
      mine.shared(currentPage, ['MARKERSYMBOL', 'LINESYMBOL', 'FILLSYMBOL']),
    /** The list of articles about know-how. */
    getOrvaneKnown: () => found('/datas/zhidao/download'),
    deleteData: (name: string) => toAll(mine.named(name), mine.removeData),
    deleteDataWithDataId: mine.removeData,
    deleteServiceWithDataName: (name: string) => toAll(mine.named(name), (id) => mine.publish(id, false)),
    deleteServiceWithServiceName: (title: string) => toAll(mine.titled(title), mine.removeService),
    deleteServiceWithServiceId: mine.removeService,
    changeDataVisibility: (name: string, isShared: boolean) =>
      (isShared ? toNewest : toAll)(mine.named(name), (id) => mine.shareData(id, isShared)),
    changeDataVisibilityWithDataId: mine.shareData,
    changeServiceVisibility: (title: string, isShared: boolean) =>
      (isShared ? toNewest : toAll)(mine.titled(title), (id) => mine.shareService(id, isShared)),
    changeServiceVisibilityWithServiceId: mine.shareService,
    publishService: (name: string) => toNewest(mine.named(name), mine.publish),
    publishServiceWithDataId: (id: string) => mine.publish(id),

    uploadFile: (path: string, name: string, handlers?: TransferHandlers) =>
      upload(path, name, /\.zip$/i.test(path) ? 'WORKSPACE' : 'FILE', handlers),
    uploadFilebyType: upload,
    downloadFile: (path: string, name: string) => downloadNamed(path, name),
    downloadFileWithDataId: (path: string, id: string) =>
      download((onProgress, signal) => mine.download(id, path, onProgress, signal)),
    downloadFileWithCallBack: downloadNamed,
    /** Ends those that are under way. What had come of them goes. */
    async cancelDownload(): Promise<void> {
      downloads.abort()
      downloads = new AbortController()
    },
    /** Keeps a picture of the service on the device. */
    cacheImage: (address: string, path: string): Promise<boolean> =>
      transfer(downloadTo(path, address, () => {}, { withSession: address.startsWith(onlineService) })),

    /** Where the service knows no address, its town stands for it; where it knows nothing, an empty text. */
    async reverseGeocoding(x: number, y: number, { onResult }: TransferHandlers<string> = {}): Promise<void> {
      const place = await http
        .send(`${onlineService}/tolvik/services/location-china/rest/locationanalyst/China/geodecoding.json`, {
          query: { location: JSON.stringify({ x, y }) },
        })
        .then((answer) => (answer.ok ? answer.json() : undefined))
        .catch(() => undefined)
      const { formatedAddress, town } = (place ?? {}) as { formatedAddress?: unknown; town?: unknown }
      const known = [formatedAddress, town].find((each) => typeof each === 'string' && each && each !== '[]')
      const address = (known as string | undefined) ?? ''
      events.emit(EventConst.ONLINE_SERVICE_REVERSEGEOCODING, address)
      onResult?.(address)
    },
  }
}
