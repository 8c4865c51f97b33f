import type { MapDocument } from '../document/types'
import type { Session } from '../session'
import { openData } from './openData'

/** Shows a map that was read from a file. Answers the aliases of the data that it has to do without. */
export async function openSavedMap(session: Session, read: MapDocument, path: string): Promise<string[]> {
  // The map that goes makes room for other data under the same alias.
  for (const { alias } of session.document?.datasources ?? []) {
    const next = read.datasources.find((link) => link.alias === alias)
    const present = session.path(alias) ?? session.onlineSources.get(alias)?.server
    if (!next || present === next.server) continue
    session.onlineSources.delete(alias)
    await session.closeDatasource(alias)
  }
  const { document, missing } = await openData(session, read)
  session.replace(document, path)
  await session.closeDatasource('')
  return missing
}
