import { lastName } from '@/platform/files/path'
import { fileNameOf } from '@/platform/files/safeName'
import { DatasetType } from '../codes/DatasetType'
import { allLayers } from '../document/layerTree'
import type { MapDocument, VectorLayer } from '../document/types'
import { unknownSystem, wgs84 } from '../geometry/crs'
import { isLocalPlane } from '../geometry/localPlane'
import type { MapSession, Session } from '../session'
import { flatLayers } from '../view/flatLayers'
import { addDatasetLayer } from '../workspace/addLayer'
import { linkOf } from '../workspace/datasourceConnection'
import type { DatasetPlace } from '../workspace/shownLayer'
import { isPlotDataset, plotNames } from './plotNames'

/** What new plot layers of the open map are called after. */
export const mapNameOf = ({ mapPath, document }: MapSession): string =>
  lastName(mapPath).replace(/\.xml$/i, '') || document?.name || 'Map'

/** The layer that takes the plot symbols of a map: one that can be seen, if any can. */
export function shownPlotLayer({ layers }: MapDocument): { layer: VectorLayer; path: string } | undefined {
  const found = allLayers(layers).flatMap(({ layer, path }) =>
    layer.kind === 'vector' && isPlotDataset(layer.dataset) ? [{ layer, path }] : [],
  )
  const seen = flatLayers(layers).map(({ layer }) => layer)
  return found.find(({ layer }) => seen.includes(layer)) ?? found[0]
}

/** The path of that layer. It is made, with a dataset of its own, where the map has none. */
export async function plotLayer(session: Session, mapName: string): Promise<string> {
  const found = session.document && shownPlotLayer(session.document)
  return found?.path ?? addPlotLayer(session, mapName)
}

/** Where the first plot symbol of a map is to go. */
export function firstPlotPlace({ account }: Session, mapName: string): DatasetPlace {
  const names = plotNames(mapName)
  return { ...names, path: `${account}/Data/Datasource/${fileNameOf(names.alias)}.pqb` }
}

export async function addPlotLayer(session: Session, mapName: string): Promise<string> {
  const { data, document } = session
  if (!document) throw new Error('No map is open')
  const { path: server, alias, dataset: wanted } = firstPlotPlace(session, mapName)
  await data.createDatasource(server).catch((error: Error) => {
    if (error.name !== 'Exists') throw error
  })
  await session.openDatasource(alias, server)
  // A map of this name may have been there before: its symbols are not those of this one.
  const { datasets } = await data.datasource(server)
  const taken = new Set(datasets.map(({ name }) => name.toLowerCase()))
  let free = wanted
  for (let number = 1; taken.has(free.toLowerCase()); number++) free = `${wanted}_${number}`
  const crs = isLocalPlane(document.crs) ? unknownSystem : wgs84
  const dataset = await data.createDataset(server, { name: free, type: DatasetType.CAD, crs })
  const { name } = addDatasetLayer(session, linkOf({ alias, server }), dataset)
  session.events.emit('plotLayerMade', name)
  return name
}
