import { cleanPath, lastName } from '@/platform/files/path'
import { EngineType } from '../codes/EngineType'
import { withoutKeys } from '../document/tileSources'
import type { DatasourceLink } from '../document/types'

/** What callers say about a datasource: a file's path or a service's address, and the alias it shall have. */
export interface DatasourceConnection {
  server: string
  engineType?: number
  alias?: string
  driver?: string
}

/** The link as maps keep it: a clean path or an address without keys, and an alias in any case. */
export function linkOf({
  server,
  engineType = EngineType.PQB,
  alias,
  driver,
}: DatasourceConnection): DatasourceLink {
  if (engineType !== EngineType.PQB)
    return { alias: alias || server, server: withoutKeys(server), engineType, ...(driver && { driver }) }
  const path = cleanPath(server)
  return { alias: alias || lastName(path).replace(/\.[^.]*$/, ''), server: path, engineType }
}
