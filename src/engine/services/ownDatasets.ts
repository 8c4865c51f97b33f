/*
 * Walks the files of an account's datasource folder one after another, opens those ending in pqb,
 * runs the caller's question on them and gathers the answers into one list, in the order the
 * folder gives.
 */
import type { FileService } from '@/platform/files/files'
import { extension, lastName } from '@/platform/files/path'
import type { DatasourceInfo } from '../data/types'
import type { DeviceSession } from '../session'

export const datasourcesOf = (account: string) => `${account}/Data/Datasource`

/** Asks each datasource of the account, open as long as that takes. A damaged one hides nothing else. */
export async function ownDatasets<Found>(
  { data, account }: Pick<DeviceSession, 'data' | 'account'>,
  files: FileService,
  ask: (datasource: DatasourceInfo) => Promise<Found[]>,
): Promise<Found[]> {
  const folder = datasourcesOf(account)
  const found: Found[] = []
  for (const { path } of (await files.exists(folder)) ? await files.list(folder) : []) {
    if (extension(path) !== 'pqb') continue
    try {
      const datasource = await data.openDatasource(path, true)
      // The close runs even when the question fails, and before the next datasource is opened; the
      // failure then goes on to the catch below.
      found.push(...(await ask({ ...datasource, path }).finally(() => data.closeDatasource(path))))
    } catch (error) {
      console.warn(`${lastName(path)} can't be looked through: ${(error as Error).message}`)
    }
  }
  return found
}
