import { fieldsIn } from '../data/condition'
import { allLayers } from '../document/layerTree'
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

/** What the layers of a map ask of open datasources that lack it. */
export async function missingData(
  session: DeviceSession,
  { layers }: Pick<MapDocument, 'layers'>,
): Promise<MissingData[]> {
  const missing = await Promise.all(allLayers(layers).map(({ layer }) => missingIn(session, layer)))
  return [...new Map(missing.flat().map((each) => [JSON.stringify(each), each])).values()]
}

async function missingIn(session: DeviceSession, layer: MapLayer): Promise<MissingData[]> {
  const path = layer.kind !== 'group' && session.path(layer.alias)
  if (!path) return []
  const { alias, dataset, caption, name } = layer
  const fields = await session.data.fields({ path, dataset }).catch((error: Error) => {
    console.warn(`The dataset ${dataset} can't be opened: ${error.message}`)
  })
  if (!fields) return [{ alias, dataset }]
  if (layer.kind !== 'vector') return []
  const present = fields.map((field) => field.name.toLowerCase())
  const own = caption === name ? {} : { caption }
  return [...fieldsOf(layer.theme), ...fieldsIn(layer.filter)]
    .filter((field) => !present.includes(field.toLowerCase()))
    .map((field) => ({ alias, dataset, field, ...own }))
}
