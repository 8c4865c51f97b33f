/*
 * Brings a saved map's datasources into a session where the same aliases may stand for other
 * sources. Clashes are settled first on a renamed document, and links are opened after that, so
 * that no open alias is turned to another source. A file that fails to open is reported and the
 * rest goes on; datasets and fields are checked last, when what can be opened is open.
 */
import { freeName } from '@/platform/files/freeName'
import { EngineType } from '../codes/EngineType'
import { renameAliasesInUse } from '../document/renameAliases'
import type { DatasourceLink, MapDocument } from '../document/types'
import { withOpenableMaps } from '../document/withOpenableMaps'
import type { DeviceSession } from '../session'
import { type MissingData, missingData } from './missingData'
import { withoutDeletedMarks } from './withoutDeletedMarks'

/**
 * Opens what a map shows. An alias that another datasource has is changed in the map that is answered. Datasources that are
 * open already stay as they are.
 */
export async function openData(
  session: DeviceSession,
  saved: MapDocument,
  rename = renameAliasesInUse,
): Promise<{ document: MapDocument; missing: MissingData[] }> {
  const read = withOpenableMaps(saved)
  const sourceOf = ({ engineType, server }: Pick<DatasourceLink, 'engineType' | 'server'>) =>
    `${engineType} ${server}`
  const open = new Map([...session.onlineSources].map(([alias, link]) => [alias, sourceOf(link)]))
  for (const [alias, server] of session.datasources)
    open.set(alias, sourceOf({ engineType: EngineType.PQB, server }))
  const own = new Set(read.datasources.map(({ alias }) => alias))
  const renames = new Map<string, string>()
  for (const link of read.datasources) {
    const source = sourceOf(link)
    // An alias that is free, or that stands for the same source, stays.
    if ((open.get(link.alias) ?? source) === source) continue
    // A source that is open under another alias is reached by that one, unless the map uses the
    // alias itself.
    const present = [...open].find(([alias, each]) => each === source && !own.has(alias))?.[0]
    const alias = present ?? freeName(link.alias, [...open.keys(), ...own])
    // The new alias counts as taken for the links that follow.
    own.add(alias)
    renames.set(link.alias, alias)
  }
  const renamed = renames.size ? rename(read, renames) : read
  const missing: MissingData[] = []
  for (const link of renamed.datasources) {
    if (link.engineType !== EngineType.PQB) session.onlineSources.set(link.alias, link)
    else
      await session.openDatasource(link.alias, link.server).catch((error: Error) => {
        console.warn(`The datasource ${link.alias} can't be opened: ${error.message}`)
        missing.push({ alias: link.alias })
      })
  }
  const document = await withoutDeletedMarks(session, renamed)
  return { document, missing: [...missing, ...(await missingData(session, document))] }
}
