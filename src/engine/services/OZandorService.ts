import { HttpError, http } from '@/platform/http'
import { createQueue } from '@/platform/queue'
import { contentServer } from '../online/contentServer'
import { type TransferHandlers, transfer } from '../online/transfer'

const wrongCredentials = '登陆失败:请检查用户名和密码'

/** The portal that the account in use belongs to. */
export function createOZandorService() {
  let root = ''
  const inTurn = createQueue()
  const mine = () => {
    if (!root) throw new Error('Nobody has logged in to a portal')
    return contentServer(root)
  }

  return {
    init: async () => {},
    /** False: no portal answers there; a text: why it refuses. */
    login: (address: string, username: string, password: string): Promise<boolean | string> =>
      inTurn(async () => {
        root = portalRoot(address)
        try {
          const json = { username, password, rememberme: true }
          const answer = await http.send(`${root}/login.rjson`, { method: 'POST', json, withSession: true })
          const said = (await answer.json().catch(() => undefined)) as
            | { succeed?: unknown; error?: { errorMsg?: string } }
            | undefined
          if (!said || said.succeed === true) return said?.succeed === true
          return answer.status === 401 ? wrongCredentials : said.error?.errorMsg || wrongCredentials
        } catch (error) {
          if (error instanceof HttpError) return false
          throw error
        }
      }),
    logout: () =>
      inTurn(async () => {
        if (!root) return
        await http.send(`${root}/logout.rjson`, { method: 'POST', withSession: true }).catch(() => {})
        await http.forget(`${root}/logout.rjson`)
      }),

    async getMyAccount(): Promise<string | undefined> {
      const answer = await http.send(`${root}/mycontent/account.rjson`, { withSession: true })
      return answer.ok ? answer.text() : undefined
    },
    getMyDatas: async (currentPage: number, pageSize: number) => mine().datas(currentPage, pageSize),
    getMyServices: async (currentPage: number, pageSize: number) => mine().services(currentPage, pageSize),
    deleteMyData: async (id: string) => mine().removeData(id),
    deleteMyService: async (id: string) => mine().removeService(id),
    uploadData: (path: string, name: string, handlers?: TransferHandlers) =>
      transfer(
        Promise.resolve().then(() => mine().upload(path, name, 'WORKSPACE', handlers?.onProgress)),
        handlers,
      ),
  }
}

/** As users type it, also without a scheme. */
export function portalRoot(address: string): string {
  const typed = address.trim().replace(/\/+$/, '')
  return /^https?:/i.test(typed) ? typed : `http://${typed}`
}
