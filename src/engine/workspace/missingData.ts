import { EngineType } from '../codes/EngineType'
import { fieldsIn } from '../data/condition'
import { isNamed } from '../document/isNamed'
import { allLayers, usedDatasources } from '../document/layerTree'
import type { MapDocument, MapLayer } from '../document/types'
import type { DeviceSession } from '../session'
import { fieldsOf } from '../theme/themeKinds'

/** What a map has to do without: a datasource, one of its datasets, or a field that one of them lacks. */
export interface MissingData {
  alias: string
  dataset?: string
  field?: string
  /** What its user calls the layer that asks for the field. */
  caption?: string
}

/** Hears what an export goes without: data, and how many photos and films. */
export type TellMissing = (data: readonly MissingData[], media: number) => void

type OpenData = Pick<DeviceSession, 'data' | 'path'>

/** What the layers of a map ask of open datasources that lack it. */
export async function missingData(
  session: OpenData,
  { layers }: Pick<MapDocument, 'layers'>,
): Promise<MissingData[]> {
  const missing = await Promise.all(allLayers(layers).map(({ layer }) => missingIn(session, layer)))
  return [...new Map(missing.flat().map((each) => [JSON.stringify(each), each])).values()]
}

/** What a map has to do without that need not be open. */
export async function missingInFiles(
  data: DeviceSession['data'],
  document: MapDocument,
): Promise<MissingData[]> {
  const open = new Map<string, string>()
  const missing: MissingData[] = []
  try {
    for (const { alias, server, engineType } of usedDatasources(document)) {
      if (engineType !== EngineType.PQB) continue
      const isThere = await data.openDatasource(server, true).catch(() => false)
      if (isThere) open.set(alias, server)
      else missing.push({ alias })
    }
    const session: OpenData = { data, path: (alias) => open.get(alias) }
    return [...missing, ...(await missingData(session, document))]
  } finally {
    for (const server of open.values()) await data.closeDatasource(server)
  }
}

async function missingIn(session: OpenData, layer: MapLayer): Promise<MissingData[]> {
  const path = layer.kind !== 'group' && session.path(layer.alias)
  if (!path) return []
  const { alias, dataset, caption } = layer
  const fields = await session.data.fields({ path, dataset }).catch((error: Error) => {
    console.warn(`The dataset ${dataset} can't be opened: ${error.message}`)
  })
  if (!fields) return [{ alias, dataset }]
  if (layer.kind !== 'vector') return []
  const present = fields.map((field) => field.name.toLowerCase())
  const own = isNamed(layer) ? { caption } : {}
  return [...fieldsOf(layer.theme), ...fieldsIn(layer.filter)]
    .filter((field) => !present.includes(field.toLowerCase()))
    .map((field) => ({ alias, dataset, field, ...own }))
}
