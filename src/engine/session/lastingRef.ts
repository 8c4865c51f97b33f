import type { DatasetRef } from '../data/types'
import type { DeviceSession } from '../session'
import { followed } from './followed'

/** A dataset got another name; or all of a datasource, which then names none, lie in another file. */
export interface DatasetMove {
  from: { path: string; dataset?: string }
  to: Partial<DatasetRef>
}

const known = new WeakMap<DeviceSession, DatasetRef[]>()

/**
 * For whoever goes on with a dataset later, as undo does: the same object each time, which says where the dataset lies now
 * and what it is called now.
 */
export function lastingRef(session: DeviceSession, { path, dataset }: DatasetRef): DatasetRef {
  const refs = known.get(session) ?? []
  known.set(session, refs)
  const present = refs.find((ref) => ref.path === path && ref.dataset === dataset)
  if (present) return present
  const ref = { path, dataset }
  refs.push(ref)
  return ref
}

export const isMoved = ({ from }: Pick<DatasetMove, 'from'>, { path, dataset }: DatasetRef): boolean =>
  path === from.path && (from.dataset ?? dataset) === dataset

/** Whoever keeps such places on the device hears it by the event "datasetMoved". Settles when they have followed. */
export function datasetMoved(session: DeviceSession, move: DatasetMove): Promise<void> {
  for (const ref of known.get(session) ?? []) if (isMoved(move, ref)) Object.assign(ref, move.to)
  return followed((following) => session.events.emit('datasetMoved', { ...move, ...following }))
}

/** Another dataset may get the name of one that was deleted: nothing of before reaches into that. */
export function datasetGone(session: DeviceSession, gone: DatasetRef): void {
  for (const ref of known.get(session) ?? []) if (isMoved({ from: gone }, ref)) ref.dataset = ''
}

export const isGone = ({ dataset }: DatasetRef): boolean => dataset === ''
