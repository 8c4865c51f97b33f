import { freeName } from '@/platform/files/freeName'
import { cleanPath } from '@/platform/files/path'
import type { DeviceSession } from '../session'

/** Opens a datasource's file, if need be. Answers the alias that it has then: other data may be open under the wanted one. */
export async function openedAlias(
  session: Pick<DeviceSession, 'openDatasource' | 'datasources'>,
  server: string,
  wanted: string,
): Promise<string> {
  const path = cleanPath(server)
  const open = [...session.datasources].find(([, file]) => file === path)?.[0]
  const alias = open ?? freeName(wanted, session.datasources.keys())
  await session.openDatasource(alias, path)
  return alias
}
