import { type HttpAnswer, HttpError, type HttpRequest, http } from './http'

export interface GisServer {
  /** A number or a name. With a scheme or a path it is the whole address, and the port is empty. */
  ip: string
  port: string | number
}

/** The server that somebody means by what they typed, which may be copied from a browser; nothing for no address. */
export function gisServerAt(typed: string): GisServer | undefined {
  const address = typed.trim().replace(/(\/tolvik(\/services)?)?\/*$/i, '')
  const { scheme, place, path } = partsOf(address)
  const isAddress = /^(https?:\/\/)?[^\s:/?#@]+(:\d+)?(\/[^\s?#]*)?$/i.test(address)
  if (!isAddress || !URL.canParse(`http://${place}`)) return undefined
  const [ip = '', port = ''] = place.split(':')
  // Browsers take "192.168.1" for a whole number.
  if (/^[\d.]+$/.test(ip) && ip.split('.').length !== 4) return undefined
  return port && !scheme && !path ? { ip, port } : { ip: address, port: '' }
}

export const addressOf = ({ ip, port }: GisServer): string => (port ? `${ip}:${port}` : ip)

/** `place` is the host with its port, as far as one is named. */
export function partsOf(address: string) {
  const [, scheme = '', place = '', path = ''] = /^(?:(https?):\/\/)?([^/]*)(.*)$/i.exec(address) ?? []
  return { scheme: scheme.toLowerCase(), place, path }
}

/** What has answered before is asked in the same way: nothing that makes something there may be asked twice. */
const schemes = new Map<string, string>()

/** Calls a GIS server, in the session that it gave us. Rejects with an `HttpError` when none answers there. */
export async function askGisServer(
  server: GisServer,
  path: string,
  request?: HttpRequest,
): Promise<HttpAnswer> {
  const { scheme: wanted, place, path: root } = partsOf(addressOf(server))
  const known = schemes.get(place)
  // Passwords go unencrypted only to servers in the same building, which often have no certificate.
  const possible = isLocal(place.replace(/:\d*$/, '')) ? ['https', 'http'] : ['https']
  const chosen = possible.includes(wanted) ? wanted : known
  const ways = chosen ? [chosen] : possible
  let failure: unknown
  for (const scheme of ways)
    try {
      const address = `${scheme}://${place}${root}/tolvik/services/${path}`
      const answer = await http.send(address, { ...request, withSession: true })
      schemes.set(place, scheme)
      return answer
    } catch (error) {
      console.warn(`${scheme}://${place}: ${error}`)
      failure = error
      if (error instanceof HttpError && error.code === 'stopped') break
    }
  throw failure
}

export function isLocal(host: string): boolean {
  return /^([\w-]+|.+\.local|(127|10)(\.\d+){3}|192\.168(\.\d+){2}|172\.(1[6-9]|2\d|3[01])(\.\d+){2})$/i.test(
    host,
  )
}
