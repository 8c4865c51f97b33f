import { HttpError, type HttpRequest, http } from '@/platform/http'
import { type Account, credentialStore } from '@/platform/storage/credentialStore'

/** A GIS server and who is logged in there. */
export interface TolvikServer {
  ip: string
  port: string | number
  userName: string
}

const accountOn = ({ ip, port, userName }: TolvikServer): Account => ({
  userType: 'Tolvik',
  userName,
  serverUrl: `${ip}:${port}`,
})

export const tolvikPassword = {
  of: (server: TolvikServer) => credentialStore.password(accountOn(server)),
  keep: (server: TolvikServer, password: string) => credentialStore.keep(accountOn(server), password),
}

/**
 * What the server answers, or nothing when it can't be reached or doesn't speak JSON. Rejects when only the host of the
 * application could call it, and doesn't know it.
 */
export async function askTolvik<Answer>(
  { ip, port }: Pick<TolvikServer, 'ip' | 'port'>,
  path: string,
  request?: HttpRequest,
): Promise<Answer | undefined> {
  // Passwords go unencrypted only to servers in the same building, which often have no certificate.
  let isUnlisted = false
  for (const scheme of isLocal(ip) ? ['https', 'http'] : ['https'])
    try {
      const address = `${scheme}://${ip}:${port}/tolvik/services/${path}`
      return await (await http.send(address, { ...request, withSession: true })).json()
    } catch (error) {
      console.warn(`${scheme}://${ip}:${port}: ${error}`)
      isUnlisted = error instanceof HttpError && error.code === 'unlisted'
    }
  if (isUnlisted) throw new HttpError('unlisted', `The host doesn't pass calls on to ${ip}:${port}`)
  return undefined
}

export function isLocal(host: string): boolean {
  return /^([\w-]+|.+\.local|127\..+|10\..+|192\.168\..+|172\.(1[6-9]|2\d|3[01])\..+)$/i.test(host)
}
