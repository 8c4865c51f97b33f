import { randomBytes } from 'node:crypto'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { mkdir } from 'node:fs/promises'
import { join } from 'node:path'
import { accountDesk } from './accounts.mjs'
import { say } from './answers.mjs'
import { startBroker } from './broker.mjs'
import { chat } from './chat.mjs'
import { dataDesk } from './datas.mjs'
import { openRecords } from './records.mjs'
import { relayDesk } from './relay.mjs'
import { signOnDesk } from './signOn.mjs'

/**
 * Accounts, data and chat of one team. All that it knows lies in one folder; a backup is a copy of it.
 * @param {string} folder
 * @param {number} brokerPort the message broker takes this one and the two after it
 * @param {() => Promise<import('./datas.mjs').DataItem[]>} samples what is public without anybody having brought it
 * @param {import('node:http').RequestListener} next answers what isn't asked of the service
 */
export async function openService(folder, brokerPort, samples, next) {
  await mkdir(folder, { recursive: true, mode: 0o700 })
  const keyFile = join(folder, 'key')
  if (!existsSync(keyFile)) writeFileSync(keyFile, randomBytes(32).toString('hex'), { mode: 0o600 })
  const key = readFileSync(keyFile, 'utf8')
  /** Who runs the service gives it to the team. */
  const code = key.slice(0, 6)

  /** @type {import('./accounts.mjs').Accounts} */
  const accounts = await openRecords(join(folder, 'accounts'))
  /** @type {import('./datas.mjs').DataItems} */
  const items = await openRecords(join(folder, 'datas'))
  /** @type {import('./chat.mjs').Groups} */
  const groups = await openRecords(join(folder, 'groups'))
  const desk = accountDesk(accounts, key)
  /** @type {ReturnType<typeof startBroker> | undefined} */
  let broker
  /** Whoever talks first waits for it, unless it was started before. */
  const startChat = () => {
    broker ??= startBroker(join(folder, 'broker'), brokerPort)
    return broker
  }
  const gateway = chat({ caller: desk.caller, isUser: (id) => Boolean(accounts.get(id)), groups, startChat })
  const askSignOn = signOnDesk(desk, key, code)
  const askDatas = dataDesk(items, join(folder, 'files'), samples)
  const askRelay = relayDesk(join(folder, 'relay'))

  /**
   * @param {import('node:http').IncomingMessage} request
   * @param {import('node:http').ServerResponse} response
   */
  async function answer(request, response) {
    const { pathname, searchParams } = new URL(request.url ?? '', 'http://localhost')
    const isSampleFile = /^\/online\/web\/datas\/(?!\d+[./])[^/]+\/(download|thumbnail)$/.test(pathname)
    if (!pathname.startsWith('/online/') || isSampleFile) return next(request, response)
    // Other programs on this computer share its name and so its cookies.
    if (request.method !== 'GET' && request.headers['sec-fetch-site'] !== 'same-origin')
      return say(response, { succeed: false }, 403)
    const me = desk.caller(request)
    if (pathname === '/online/web/service.json') return say(response, { chat: true })
    if (pathname.startsWith('/online/sso/')) return askSignOn(request, response)
    if (pathname === '/online/web/logout.json')
      return say(response, { succeed: true }, 200, { 'Set-Cookie': desk.noSession })
    if (pathname === '/online/web/users/online.json') {
      const found = desk.find(searchParams.get('nickname') ?? searchParams.get('phoneNumber') ?? '')
      if (!found) return say(response, { succeed: false }, 404)
      const { id, nickname, email, phoneNumber } = found
      return say(response, { name: id, nickname, ...(me && { email, phoneNumber }) })
    }
    if (pathname.startsWith('/online/web/')) return askDatas(request, response, me)
    if (!me) return say(response, { succeed: false }, 401)
    if (pathname.startsWith('/online/relay')) return askRelay(request, response)
    const [, question] = /^\/online\/broker(\/api\/.+)$/.exec(pathname) ?? []
    if (question)
      return say(response, (await gateway.manage(request.method ?? 'GET', question, me.id)) ?? null)
    return say(response, { succeed: false }, 404)
  }

  return {
    code,
    startChat,
    upgrade: gateway.upgrade,
    /** @type {import('node:http').RequestListener} */
    answer: (request, response) =>
      void answer(request, response).catch((error) => {
        console.warn(`${request.method} ${request.url?.split('?')[0]}: ${error.message}`)
        if (response.headersSent) response.destroy()
        else say(response, { succeed: false }, 400)
      }),
    async close() {
      await broker?.then(({ stop }) => stop()).catch(() => {})
      await Promise.all([accounts.close(), items.close(), groups.close()])
    },
  }
}
