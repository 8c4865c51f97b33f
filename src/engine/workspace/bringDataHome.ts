import type { FileService } from '@/platform/files/files'
import { isInside, lastName } from '@/platform/files/path'
import { EngineType } from '../codes/EngineType'
import type { Session } from '../session'
import { datasetMoved } from '../session/lastingRef'
import { copyDatasource } from './copyDatasource'

/**
 * Copies datasources of the open map that lie in another account, or in a folder of received files, into the
 * account's own data: a saved map may name nothing else. What has gone is looked for there from then on.
 */
export async function bringDataHome(session: Session, files: FileService): Promise<void> {
  const { account, document } = session
  for (const link of document?.datasources ?? []) {
    if (link.engineType !== EngineType.PQB || isInside(link.server, account)) continue
    const folder = `${account}/Data/Datasource`
    const server = `${folder}/${await files.freeName(folder, lastName(link.server))}`
    if (await files.exists(link.server)) {
      await copyDatasource(files, link.server, server)
      await session.closeDatasource(link.alias)
      await session.openDatasource(link.alias, server)
      datasetMoved(session, { from: { path: link.server }, to: { path: server } }).catch((error: unknown) =>
        console.error('Unfinished work names data where they were before', error),
      )
    }
    const moved = (each: typeof link) => (each.alias === link.alias ? { ...each, server } : each)
    session.change((next) => ({ ...next, datasources: next.datasources.map(moved) }), { silent: true })
  }
}
