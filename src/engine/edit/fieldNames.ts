import type { DatasetRef } from '../data/types'
import type { DeviceSession } from '../session'

interface Renamed extends DatasetRef {
  from: string
  to: string
}

/** Fields that got other names in this run: objects of before still come back, by undo or out of an edit under way. */
const known = new WeakMap<DeviceSession, Renamed[]>()

export function noteFieldName(
  session: DeviceSession,
  { path, dataset }: DatasetRef,
  from: string,
  to: string,
) {
  known.set(session, [...(known.get(session) ?? []), { path, dataset, from, to }])
}

/** What a dataset calls a field now that an object knows by this name. */
export function fieldNameNow(session: DeviceSession, ref: DatasetRef, name: string): string {
  const own = (known.get(session) ?? []).filter(
    ({ path, dataset }) => path === ref.path && dataset === ref.dataset,
  )
  return own.reduce((now, { from, to }) => (now === from ? to : now), name)
}
