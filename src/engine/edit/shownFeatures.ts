import type { Feature } from '../data/types'
import type { DeviceSession } from '../session'
import type { EditLayer } from './EditLayer'

/** Those of a layer's objects that its condition lets be seen. */
export async function shownFeatures(
  session: DeviceSession,
  { layer, ref }: EditLayer,
  features: Feature[],
): Promise<Feature[]> {
  if (!layer.filter || features.length === 0) return features
  const ids = features.map(({ id }) => id)
  const { rows } = await session.data.records(ref, { page: 0, size: ids.length, ids, filter: layer.filter })
  const shown = new Set(rows.map(([id]) => Number(id)))
  return features.filter(({ id }) => shown.has(id))
}
