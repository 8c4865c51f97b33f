/*
 * Narrows features to those that a layer's filter and theme let through, by asking the data for
 * their ids under these conditions.
 */
import type { Feature } from '../data/types'
import type { DeviceSession } from '../session'
import { askShown } from '../theme/askShown'
import { shownCondition } from '../theme/shownCondition'
import type { EditLayer } from './EditLayer'

/** Those of a layer's objects that can be seen. */
export async function shownFeatures(
  session: DeviceSession,
  { layer, ref }: EditLayer,
  features: Feature[],
): Promise<Feature[]> {
  const isAnyHidden = Boolean(layer.filter || shownCondition(layer.theme))
  if (!isAnyHidden || features.length === 0) return features
  const ids = features.map(({ id }) => id)
  // A page as long as the id list holds every possible answer.
  const { rows } = await askShown(layer, (filter) =>
    session.data.records(ref, { page: 0, size: ids.length, ids, filter }),
  )
  const shown = new Set(rows.map(([id]) => Number(id)))
  // Filtering the given list keeps its order.
  return features.filter(({ id }) => shown.has(id))
}
