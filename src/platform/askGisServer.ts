import { type HttpAnswer, HttpError, type HttpRequest, http } from './http'

export interface GisServer {
  ip: string
  port: string | number
}

/** What has answered before is asked in the same way: nothing that makes something there may be asked twice. */
const schemes = new Map<string, string>()

/** Calls a GIS server, in the session that it gave us. Rejects with an `HttpError` when none answers there. */
export async function askGisServer(
  { ip, port }: GisServer,
  path: string,
  request?: HttpRequest,
): Promise<HttpAnswer> {
  const place = `${ip}:${port}`
  const known = schemes.get(place)
  // Passwords go unencrypted only to servers in the same building, which often have no certificate.
  const ways = known ? [known] : isLocal(ip) ? ['https', 'http'] : ['https']
  let failure: unknown
  for (const scheme of ways)
    try {
      const address = `${scheme}://${place}/tolvik/services/${path}`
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
