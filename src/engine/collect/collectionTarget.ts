import { cleanPath } from '@/platform/files/path'
import { fileNameOf } from '@/platform/files/safeName'
import { type DatasetKind, DatasetType } from '../codes/DatasetType'
import type { DatasetInfo, DatasetSpec, Field, Value } from '../data/types'
import { allLayers, changeLayer, findLayer, type PlacedLayer } from '../document/layerTree'
import type { Style } from '../document/style'
import { styledBy } from '../document/styleRecord'
import { unknownSystem, wgs84 } from '../geometry/crs'
import { isLocalPlane, isOnEarth } from '../geometry/localPlane'
import type { Session } from '../session'
import { addDatasetLayer } from '../workspace/addLayer'
import { linkOf } from '../workspace/datasourceConnection'

/** Where collected objects shall go: into a layer of the map, or into a dataset that may not exist yet. */
export interface CollectionTarget {
  layerPath?: string
  /** Folder of the datasource file. */
  datasourcePath?: string
  datasourceName?: string
  datasetName?: string
  datasetType?: number
  /** Of a dataset that has to be made. */
  fields?: Field[]
  /** JSON text of a style for a new layer. */
  style?: string
  /** What each object gets into its fields, beside what is set later. */
  values?: Record<string, Value>
  /** What the caller collects there, in its own words. Whoever takes the object up again hears them. */
  purpose?: object
  /** The map shows the layer only while somebody collects into it. */
  isLent?: boolean
}

const usualNames: Partial<Record<DatasetKind, string>> = {
  [DatasetType.POINT]: 'Points',
  [DatasetType.LINE]: 'Lines',
  [DatasetType.REGION]: 'Regions',
}

/** The layer that a target means. Datasource, dataset and layer are made where they are missing. */
export async function collectionLayer(session: Session, target: CollectionTarget): Promise<PlacedLayer> {
  if (target.layerPath) {
    if (!session.document) throw new Error('No map is open')
    return findLayer(session.document, target.layerPath)
  }
  const alias = target.datasourceName || 'Collection'
  const folder = target.datasourcePath || `${session.account}/Data/Datasource/`
  const path = cleanPath(`${folder}/${fileNameOf(alias)}.pqb`)
  await session.data.createDatasource(path).catch((error: Error) => {
    if (error.name !== 'Exists') throw error
  })
  await session.openDatasource(alias, path)
  const type = (target.datasetType ?? DatasetType.POINT) as DatasetKind
  const wanted = target.datasetName || usualNames[type] || 'Objects'
  const dataset = await datasetFor(session, path, { name: wanted, type, fields: target.fields })
  const shown = allLayers(session.document?.layers ?? []).find(
    ({ layer }) => layer.kind === 'vector' && layer.alias === alias && layer.dataset === dataset.name,
  )
  if (shown) return shown
  const { name } = addDatasetLayer(session, linkOf({ alias, server: path }), dataset)
  if (target.style)
    session.change((document) =>
      changeLayer(document, name, (layer) =>
        layer.kind === 'vector' ? { ...layer, style: lookOf(layer.style, target.style!) } : layer,
      ),
    )
  return findLayer(session.document!, name)
}

/** Whoever stands in the sun tells symbols and lines apart at arm's length. */
function lookOf({ marker, line, ...others }: Style, wanted: string): Style {
  const size = styledBy({ marker, line, ...others }, wanted).marker.symbol === 0 ? marker.size : 6
  return styledBy({ ...others, marker: { ...marker, size }, line: { ...line, width: 0.8 } }, wanted)
}

/**
 * A dataset of this name that takes this kind of object: one that is there, or a new one beside others. What is collected
 * on a plan that nobody has placed lies on the same plane.
 */
async function datasetFor(
  session: Session,
  path: string,
  { name: wanted, type, fields }: Omit<DatasetSpec, 'crs'>,
): Promise<DatasetInfo> {
  const { datasets } = await session.data.datasource(path)
  const crs = session.document && isLocalPlane(session.document.crs) ? unknownSystem : wgs84
  for (let number = 0; ; number++) {
    const name = number === 0 ? wanted : `${wanted}_${number}`
    const found = datasets.find((dataset) => dataset.name.toLowerCase() === name.toLowerCase())
    if (!found) return session.data.createDataset(path, { name, type, crs, fields })
    if (found.type === type && isOnEarth(found.crs) === isOnEarth(crs)) return found
  }
}
