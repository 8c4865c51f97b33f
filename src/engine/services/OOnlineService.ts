import { HttpError, http } from '@/platform/http'
import { onlineService, onlineWeb } from '@/platform/onlineService'
import { createQueue } from '@/platform/queue'
import { pageNotes } from '@/platform/storage/outlivingPage'
import { contentServer, type DataType } from '../online/contentServer'
import { loginPage, signOnPage } from '../online/signOn'
import { type TransferHandlers, transfer } from '../online/transfer'

const offline = '无网络连接'
/** Only the service can end a session. While it can't be reached, a note says that this is still to be done. */
const unended = 'quorvi-unended-session'

/** The team's online service: who is logged in there, what that account keeps there, and what has been published. */
export function createOOnlineService() {
  const mine = contentServer(onlineWeb)
  /** A log-out that is still under way must not end the session that begins after it. */
  const inTurn = createQueue()

  /** True, or what the site says. */
  const signOn = async (address: string, form: Record<string, string>): Promise<true | string> => {
    const { complaint } = await signOnPage(address, form)
    if (complaint.trim()) return complaint.trim()
    pageNotes()?.removeItem(unended)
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
    if (answer.status < 500) pageNotes()?.removeItem(unended)
  }

  const upload = (path: string, name: string, type: DataType, handlers?: TransferHandlers) =>
    transfer(mine.upload(path, name, type, handlers?.onProgress), handlers)

  return {
    init: () =>
      inTurn(async () => {
        if (pageNotes()?.getItem(unended)) await endSession()
      }),
    login: (name: string, password: string) => login(name, password, 'EMAIL_TYPE'),
    loginWithPhoneNumber: (phoneNumber: string, password: string) =>
      login(phoneNumber, password, 'PHONE_TYPE'),
    /** Sends the sign-on form that somebody has filled. */
    loginWithParam: (address: string, form: Record<string, string>) => inTurn(() => signOn(address, form)),
    logout: () => inTurn(endSession),
    removeCookie: () => inTurn(endSession),

    getDataList: mine.datas,
    getServiceList: mine.services,
    deleteData: mine.ofNamed(mine.removeData),
    deleteDataWithDataId: mine.removeData,
    deleteServiceWithDataName: mine.ofNamed((id) => mine.publish(id, false)),
    deleteServiceWithServiceId: mine.removeService,
    changeDataVisibility: mine.ofNamed(mine.shareData),
    changeDataVisibilityWithDataId: mine.shareData,
    changeServiceVisibilityWithServiceId: mine.shareService,
    publishService: mine.ofNamed((id) => mine.publish(id)),
    publishServiceWithDataId: (id: string) => mine.publish(id),

    uploadFile: (path: string, name: string, handlers?: TransferHandlers) =>
      upload(path, name, /\.zip$/i.test(path) ? 'WORKSPACE' : 'FILE', handlers),
    uploadFilebyType: upload,
    downloadFile: async (path: string, name: string) => void (await transfer(mine.downloadNamed(name, path))),
    downloadFileWithDataId: async (path: string, id: string) =>
      void (await transfer(mine.download(id, path))),
    async downloadFileWithCallBack(path: string, name: string, handlers: TransferHandlers): Promise<void> {
      await transfer(mine.downloadNamed(name, path, handlers.onProgress), handlers)
    },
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
      onResult?.((known as string | undefined) ?? '')
    },
  }
}
