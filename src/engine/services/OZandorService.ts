/*
 * Logs in to a portal and passes work on the user's data and services there to the content server.
 * Login sets the address that all other calls use, so it has to come first. Uploads and downloads
 * run as transfers, which report through handlers or a progress callback.
 */
import { HttpError, http } from '@/platform/http'
import { createQueue } from '@/platform/queue'
import { contentServer, type DataType } from '../online/contentServer'
import { type TransferHandlers, transfer } from '../online/transfer'

const wrongCredentials = '登陆失败:请检查用户名和密码'

/** Without a portal a transfer fails like any other. */
const later = <Answer>(work: () => Promise<Answer>) => Promise.resolve().then(work)

/** The portal that the account in use belongs to. */
export function createOZandorService() {
  // Base address without a slash at the end. While it is empty, mine() throws.
  let root = ''
  // Login and logout wait for each other, so that a logout never works on an address that a login
  // is just changing.
  const inTurn = createQueue()
  const mine = () => {
    if (!root) throw new Error('Nobody has logged in to a portal')
    return contentServer(root)
  }

  const upload = (path: string, name: string, type: DataType, handlers?: TransferHandlers) =>
    transfer(
      later(() => mine().upload(path, name, type, handlers?.onProgress)),
      handlers,
    )

  return {
    init: async () => {},
    /** False: no portal answers there; a text: why it refuses. */
    login: (address: string, username: string, password: string): Promise<boolean | string> =>
      inTurn(async () => {
        root = portalRoot(address)
        try {
          const json = { username, password, rememberme: true }
          const answer = await http.send(`${root}/login.rjson`, { method: 'POST', json, withSession: true })
          // A body that is not JSON becomes undefined and thus the answer false: something is
          // there, but no portal.
          const said = (await answer.json().catch(() => undefined)) as
            | { succeed?: unknown; error?: { errorMsg?: string } }
            | undefined
          if (!said || said.succeed === true) return said?.succeed === true
          // A 401 gets the fixed text even if the portal sends its own. For other refusals the
          // portal's text counts, and an empty one falls back to the fixed text.
          return answer.status === 401 ? wrongCredentials : said.error?.errorMsg || wrongCredentials
        } catch (error) {
          // Only failures of the request itself mean that no portal answers; anything else goes on
          // to the caller.
          if (error instanceof HttpError) return false
          throw error
        }
      }),
    logout: () =>
      inTurn(async () => {
        if (!root) return
        // A failure here is swallowed so that the session is forgotten on the device even if the
        // portal cannot be reached.
        await http.send(`${root}/logout.rjson`, { method: 'POST', withSession: true }).catch(() => {})
        await http.forget(`${root}/logout.rjson`)
      }),

    async getMyAccount(): Promise<string | undefined> {
      const answer = await http.send(`${root}/mycontent/account.rjson`, { withSession: true })
      return answer.ok ? answer.text() : undefined
    },
    // Being async, these calls turn the error of mine() into a rejected promise instead of
    // throwing at once.
    getMyDatas: async (currentPage: number, pageSize: number) => mine().datas(currentPage, pageSize),
    getMyServices: async (currentPage: number, pageSize: number) => mine().services(currentPage, pageSize),
    deleteMyData: async (id: string) => mine().removeData(id),
    deleteMyService: async (id: string) => mine().removeService(id),
    publishService: async (dataId: string) => mine().publish(dataId),
    setServicesShareConfig: async (id: string, isShared: boolean) => mine().shareService(id, isShared),
    uploadData: (path: string, name: string, handlers?: TransferHandlers) =>
      upload(path, name, 'WORKSPACE', handlers),
    uploadDataByType: upload,
    downloadMyData: (path: string, id: string, onProgress: (percent: number) => void) =>
      transfer(later(() => mine().download(id, path, onProgress))),
    downloadMyDataByName: (path: string, name: string, onProgress: (percent: number) => void) =>
      transfer(later(() => mine().downloadNamed(name, path, onProgress))),
  }
}

/** As users type it, also without a scheme. */
function portalRoot(address: string): string {
  // Paths are appended with a slash of their own, so those at the end have to go.
  const typed = address.trim().replace(/\/+$/, '')
  return /^https?:/i.test(typed) ? typed : `http://${typed}`
}
