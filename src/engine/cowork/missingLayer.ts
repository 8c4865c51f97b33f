import { DatasetType } from '../codes/DatasetType'
import { collectionName } from '../collect/collectionName'
import { collectionLayer } from '../collect/collectionTarget'
import { changeLayer } from '../document/layerTree'
import type { VectorLayer } from '../document/types'
import { type EditLayer, editLayer } from '../edit/EditLayer'
import { unknownSystem, wgs84 } from '../geometry/crs'
import { isLocalPlane } from '../geometry/localPlane'
import { addPlotLayer, mapNameOf } from '../plot/plotLayer'
import { isPlotDataset } from '../plot/plotNames'
import { kindOf } from '../selection'
import type { Session } from '../session'
import { merged } from '../view/paint/VectorPainting'
import { receiveLayerStyle, receiveObject } from './sharedObject'

/** Whether a layer holds what was collected on the open map and had no other place to go. */
export const isCollected = (session: Session, { alias }: Pick<VectorLayer, 'alias'>): boolean =>
  alias === collectionName(mapNameOf(session))

/**
 * Each map gets the layers of its plot symbols and of what is collected by itself. Makes that of a member's object where
 * this map has none yet; no others.
 */
export async function missingLayer(
  session: Session,
  layerPath: string,
  object: unknown,
): Promise<EditLayer | undefined> {
  const [datasetName, alias = ''] = layerPath.split(/@(?=[^@]*$)/)
  const isPlot = isPlotDataset(layerPath)
  if (!session.document || !(isPlot || isCollected(session, { alias }))) return undefined
  // What can't be taken leaves no empty layer behind.
  const parts = receiveObject(object, isLocalPlane(session.document.crs) ? unknownSystem : wgs84)
  if (isPlot) return editLayer(session, await addPlotLayer(session, mapNameOf(session)))
  const datasetType = kindOf(parts, DatasetType.CAD)
  const { path } = await collectionLayer(session, { datasourceName: alias, datasetName, datasetType })
  const look = receiveLayerStyle(object)
  session.change((document) =>
    changeLayer(document, path, (layer) =>
      layer.kind === 'vector' ? { ...layer, style: merged(layer.style, look) } : layer,
    ),
  )
  return editLayer(session, path)
}
