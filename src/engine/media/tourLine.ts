/*
 * Keeps a line in a dataset that joins the objects with photos or films by time. All features are
 * read, the wanted way is compared with the first line found, and a single change adds, replaces
 * or removes that line only when the two differ.
 */
import { allFeatures } from '../data/allFeatures'
import type { DatasetRef, Feature, FeatureChange } from '../data/types'
import type { Position } from '../geometry/types'
import type { Session } from '../session'
import { fileNames } from './mediaFields'

const look = { line: { color: '#1F5FD0', width: 1 } }

/** The places of a tour in order of time. */
function wayThrough(stops: readonly Feature[]): Position[] {
  // Times are compared as text, which orders dates written year first. Objects without one come
  // first, and equal times go by id.
  const time = ({ values }: Feature) => String(values.ModifiedDate ?? '')
  return stops
    .toSorted((a, b) => (time(a) < time(b) ? -1 : time(a) > time(b) ? 1 : a.id - b.id))
    .flatMap(({ geometry }) => (geometry?.type === 'Point' ? [geometry.coordinates] : []))
}

/** Joins the pictures of a tour anew, if they are others or lie elsewhere than before. */
export async function drawTourLine(
  { data }: Pick<Session, 'data'>,
  ref: DatasetRef,
): Promise<{ hasLine: boolean; isNew: boolean }> {
  const objects = await allFeatures(data, ref)
  const way = wayThrough(objects.filter(({ values }) => fileNames(values.MediaFilePaths).length > 0))
  const before = objects.find(({ geometry }) => geometry?.type === 'LineString') ?? null
  const hasLine = way.length > 1
  // Fewer than two places want no line, which counts as []: with no line before, nothing happens,
  // while an old line goes on to be removed.
  if (JSON.stringify(before?.geometry?.coordinates ?? []) === JSON.stringify(hasLine ? way : []))
    return { hasLine, isNew: false }
  const id = before?.id ?? 0
  const line: Feature = {
    values: {},
    ...before,
    id,
    geometry: { type: 'LineString', coordinates: way },
    style: look,
  }
  const change: FeatureChange = { dataset: ref.dataset, id, before, after: hasLine ? line : null }
  await data.apply(ref.path, [change])
  return { hasLine, isNew: true }
}
