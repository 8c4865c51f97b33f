import type { FileService } from '@/platform/files/files'
import { lastName } from '@/platform/files/path'
import type { DatasourceInfo } from '../data/types'
import type { DeviceSession } from '../session'

/**
 * Tells what the open data files and all others of the account hold, by alias. One that can't be read is left out. The
 * others are closed again: whoever wants more than that opens them.
 */
export function createAccountDatasources(session: DeviceSession, files: FileService) {
  const { data } = session

  /** What closed data files held when they were last looked into, and when they had been written then. */
  const seen = new Map<string, { written: number; info: DatasourceInfo }>()
  const lookInto = async (path: string, written: number): Promise<DatasourceInfo> => {
    const last = seen.get(path)
    if (last?.written === written) return last.info
    const info = await data.openDatasource(path)
    await data.closeDatasource(path)
    seen.set(path, { written, info })
    return info
  }

  return async (): Promise<[alias: string, info: DatasourceInfo][]> => {
    const folder = `${session.account}/Data/Datasource`
    const entries = (await files.isDirectory(folder)) ? await files.list(folder) : []
    const open = [...session.datasources]
    const closed = entries
      .filter(({ name, path }) => /\.pqb$/i.test(name) && !open.some((each) => each.includes(path)))
      .map(({ name, path, mtime }) => ({ alias: name.replace(/\.pqb$/i, ''), path, mtime }))
      // Under that alias another one is meant.
      .filter(({ alias }) => !session.path(alias))
    const looks = [
      ...open.map(([alias, path]) => ({ alias, path, look: () => data.datasource(path) })),
      ...closed.map(({ alias, path, mtime }) => ({ alias, path, look: () => lookInto(path, mtime) })),
    ]
    const found: [string, DatasourceInfo][] = []
    for (const { alias, path, look } of looks)
      try {
        found.push([alias, await look()])
      } catch (error) {
        console.warn(`${lastName(path)} can't be looked into: ${(error as Error).message}`)
      }
    return found.sort(([one], [other]) => one.localeCompare(other))
  }
}
