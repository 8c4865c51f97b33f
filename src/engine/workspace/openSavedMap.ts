import { mapSystem } from '../document/mapSystem'
import type { MapDocument } from '../document/types'
import { Systems } from '../geometry/systems/Systems'
import type { CoordinateSystem } from '../geometry/types'
import type { Session } from '../session'
import type { MissingData } from './missingData'
import { openData } from './openData'
import { followData } from './systemSince'

/** Older maps kept the text that their system came with, and read it less well. */
async function understood({ crs, view }: MapDocument): Promise<CoordinateSystem> {
  if (crs.definition.startsWith('+')) return crs
  const found = (await Systems.open()).ofText(crs.definition, view.center)
  return found ? { ...crs, ...mapSystem(found) } : crs
}

/** Shows a map that was read from a file. Answers what it has to do without. */
export async function openSavedMap(
  session: Session,
  read: MapDocument,
  path: string,
): Promise<MissingData[]> {
  // The map that goes makes room for other data under the same alias.
  for (const { alias } of session.document?.datasources ?? []) {
    const next = read.datasources.find((link) => link.alias === alias)
    const present = session.path(alias) ?? session.onlineSources.get(alias)?.server
    if (!next || present === next.server) continue
    session.onlineSources.delete(alias)
    await session.closeDatasource(alias)
  }
  const { document, missing } = await openData(session, { ...read, crs: await understood(read) })
  session.replace(document, path)
  await followData(session)
  await session.closeDatasource('')
  return missing
}
