import { mkdtemp, rm } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { passOn } from '../host/passOn.mjs'
import { openService } from './service.mjs'

/** Of everybody who is made here. */
export const password = 'rain and mud'

/**
 * A service of its own on a new folder, and how pages of the application ask it. Its host passes calls on to the servers
 * that are named, and believes `proxies` where people call from.
 */
export async function startTeam(folder?: string, servers: string[] = [], proxies = '', room = Infinity) {
  const home = folder ?? (await mkdtemp(join(tmpdir(), 'quorvi-service-')))
  const service = await openService(
    home,
    async () => [],
    (_, response) => response.writeHead(404).end(),
    { room, file: 2 ** 31, chatFile: 2 ** 30 },
    proxies,
  )
  const server = createServer(passOn(servers, service.answer)).on('upgrade', service.upgrade)
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`

  const ask = (path: string, { cookie = '', ...call }: RequestInit & { cookie?: string } = {}) =>
    fetch(`${address}/online/${path}`, {
      redirect: 'manual',
      ...call,
      headers: { 'sec-fetch-site': 'same-origin', cookie, ...call.headers },
    })
  /** Sends a sign-on form as it stands in its page. */
  async function fillIn(page: string, fields: Record<string, string>, headers = {}) {
    const form = await (await ask(`sso/${page}`)).text()
    const execution = /name="execution" value="([^"]+)"/.exec(form)?.[1] ?? ''
    const answer = await ask(`sso/${page}`, {
      method: 'POST',
      headers,
      body: new URLSearchParams({ execution, ...fields }),
    })
    const text = await answer.text()
    const tip = /class="[^"]*sso_tip_block"[^>]*>([^<]*)</.exec(text)?.[1]
    const [cookie = '', ...terms] = answer.headers.get('set-cookie')?.split('; ') ?? []
    return { text, tip, cookie, isForHttpsAlone: terms.includes('Secure') }
  }
  return {
    ...{ folder: home, address, code: service.code, ask, fillIn },
    /** Somebody new, logged in: their cookie. */
    async newUser(nickname: string) {
      await fillIn('phoneregister', { nickname, password, SMSVerifyCode: service.code })
      return (await fillIn('login', { username: nickname, password })).cookie
    },
    async stop() {
      server.closeAllConnections()
      server.close()
      await service.close()
    },
    remove: () => rm(home, { recursive: true, force: true }),
  }
}
