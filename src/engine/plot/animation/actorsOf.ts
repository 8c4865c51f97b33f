import type { Feature } from '../../data/types'
import { type EditLayer, editLayer } from '../../edit/EditLayer'
import type { Session } from '../../session'
import { controlPoints } from '../plotGeometry'
import type { Standing } from './movingItem'
import { objectOf } from './poses'
import type { AnimationNode } from './types'

/** A plot object that plays a part. */
export interface Actor extends Standing {
  geoId: number
  /** Name of its layer in the map. */
  layer: string
  /** File of its datasource. */
  path: string
}

/** The plot objects of these nodes, by `objectOf`. Objects and layers that are no more are left out. */
export async function actorsOf(
  session: Session,
  nodes: readonly Pick<AnimationNode, 'layerName' | 'geoId'>[],
): Promise<Map<string, Actor>> {
  const actors = new Map<string, Actor>()
  for (const layerName of new Set(nodes.map((node) => node.layerName))) {
    const layer = await editLayer(session, layerName).catch(() => null)
    if (!layer) continue
    const ids = new Set(nodes.filter((node) => node.layerName === layerName).map(({ geoId }) => geoId))
    for (const feature of await session.data.features(layer.ref, [...ids])) {
      const actor = actorOf(layer, feature)
      if (actor) actors.set(objectOf({ layerName, geoId: feature.id }), actor)
    }
  }
  return actors
}

function actorOf(layer: EditLayer, { id, geometry, style: own }: Feature): Actor | null {
  if (!geometry || !own?.plot) return null
  const { style, name } = layer.layer
  return {
    geoId: id,
    layer: name,
    path: layer.ref.path,
    points: controlPoints(layer.toMap(geometry)),
    look: own.plot,
    style: { marker: { ...style.marker, ...own.marker }, line: { ...style.line, ...own.line } },
  }
}
