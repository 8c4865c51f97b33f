import type { DatasetRef } from '../data/types'
import type { DeviceSession } from '../session'
import { lastingRef } from '../session/lastingRef'

interface Renamed {
  from: string
  to: string
}

/** Fields that got other names in this run: objects of before still come back, by undo or out of an edit under way. */
const known = new WeakMap<DatasetRef, Renamed[]>()

export function noteFieldName(session: DeviceSession, dataset: DatasetRef, from: string, to: string) {
  const ref = lastingRef(session, dataset)
  known.set(ref, [...(known.get(ref) ?? []), { from, to }])
}

/** What a dataset of these fields calls the one now that an object knows by this name. */
export function fieldNameNow(
  session: DeviceSession,
  dataset: DatasetRef,
  name: string,
  fields: readonly string[],
): string {
  if (fields.includes(name)) return name
  const renamed = known.get(lastingRef(session, dataset)) ?? []
  return renamed.reduce((now, { from, to }) => (now === from ? to : now), name)
}
