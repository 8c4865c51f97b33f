import { addressOf, askGisServer, type GisServer } from '@/platform/askGisServer'
import { HttpError, type HttpRequest } from '@/platform/http'
import { type Account, credentialStore } from '@/platform/storage/credentialStore'

/** A GIS server and who wanted to log in there last. */
export interface TolvikServer extends GisServer {
  userName: string
  /** It has agreed. */
  isConnected?: boolean
}

const accountOn = (server: TolvikServer): Account => ({
  userType: 'Tolvik',
  userName: server.userName,
  serverUrl: addressOf(server),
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
  server: GisServer,
  path: string,
  request?: HttpRequest,
): Promise<Answer | undefined> {
  try {
    return await (await askGisServer(server, path, request)).json()
  } catch (error) {
    if (error instanceof HttpError && error.code === 'unlisted') throw error
    return undefined
  }
}
