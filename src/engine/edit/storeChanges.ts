import type { Feature } from '../data/types'
import { droppedFilesOf } from '../media/DroppedFiles'
import { fileNames } from '../media/mediaFields'
import type { DeviceSession, MapSession, Session } from '../session'
import { fieldNameNow } from './fieldNames'
import type { Change } from './PendingEdit'
import { pendingItems } from './shownEdit'

/**
 * Writes changes of one datasource in one transaction and answers them with the ids that new objects got.
 */
export async function storeChanges(session: Session, changes: readonly Change[]): Promise<Change[]> {
  const { path } = changes[0].layer.ref
  const present = await presentObjects(session, changes)
  const fields = await presentFields(session, changes)
  const written = changes.map((change): Change => {
    if (!change.before) return withFields(session, change, fields.get(change.layer.ref.dataset))
    const before = present.get(keyOf(change))
    if (!before) throw new Error(`Object ${change.id} of "${change.layer.layer.caption}" is no longer there`)
    const { after, part = 'geometry' } = change
    return { ...change, before, after: after && { ...before, [part]: after[part] } }
  })
  const added = await session.data.apply(
    path,
    written.map(({ layer, id, before, after }) => ({
      ...{ dataset: layer.ref.dataset, id, before },
      // Its fields may be written at this moment, and stay as they are.
      after: before && after ? { ...after, values: {} } : after,
    })),
  )
  const stored = written.map((change) => {
    if (change.before || !change.after) return change
    const id = added.shift()!
    return { ...change, id, after: { ...change.after, id } }
  })
  keepShowing(session, stored)
  const gone = stored.filter(({ after }) => !after)
  void droppedFilesOf(session).note(gone.flatMap(({ before }) => fileNames(before?.values.MediaFilePaths)))
  for (const dataset of datasetsOf(changes)) session.dataChanged(path, dataset)
  return stored
}

const datasetsOf = (changes: readonly Change[]) => new Set(changes.map(({ layer }) => layer.ref.dataset))
const keyOf = ({ layer, id }: Change) => `${id} ${layer.ref.dataset}`

async function presentObjects(
  session: DeviceSession,
  changes: readonly Change[],
): Promise<Map<string, Feature>> {
  const present = new Map<string, Feature>()
  for (const dataset of datasetsOf(changes)) {
    const here = changes.filter(({ layer, before }) => before && layer.ref.dataset === dataset)
    if (here.length === 0) continue
    const ids = here.map(({ id }) => id)
    for (const feature of await session.data.features(here[0].layer.ref, ids))
      present.set(`${feature.id} ${dataset}`, feature)
  }
  return present
}

/** Names of the fields of those datasets that get objects with values. */
async function presentFields(
  session: DeviceSession,
  changes: readonly Change[],
): Promise<Map<string, string[]>> {
  const fields = new Map<string, string[]>()
  for (const { layer, before, after } of changes) {
    const { ref } = layer
    if (before || !after || fields.has(ref.dataset) || Object.keys(after.values).length === 0) continue
    fields.set(
      ref.dataset,
      (await session.data.fields(ref)).map(({ name }) => name),
    )
  }
  return fields
}

/** A field may have got another name or gone since the object was deleted or copied: it can come without one that has gone. */
function withFields(session: DeviceSession, change: Change, fields: readonly string[] = []): Change {
  const { after, layer } = change
  if (!after) return change
  const values = Object.entries(after.values).map(
    ([name, value]) => [fieldNameNow(session, layer.ref, name, fields), value] as const,
  )
  const present = Object.fromEntries(values.filter(([name]) => fields.includes(name)))
  return { ...change, after: { ...after, values: present } }
}

let lastShown = 0

/** What was written stays on the screen until the map has drawn it, so that nothing blinks. */
function keepShowing({ view }: MapSession, changes: Change[]): void {
  if (!view) return
  const name = `written ${++lastShown}`
  view.setOverlay(name, pendingItems(changes))
  // After this turn the map knows that it has something to draw.
  setTimeout(() => view.drawn().then(() => view.setOverlay(name, [])))
}

/** The way back from changes. */
export function reversed(changes: readonly Change[]): Change[] {
  return changes.map((change) => ({ ...change, before: change.after, after: change.before })).reverse()
}

export function byDatasource(changes: readonly Change[]): Change[][] {
  const groups = new Map<string, Change[]>()
  for (const change of changes) {
    const { path } = change.layer.ref
    groups.set(path, [...(groups.get(path) ?? []), change])
  }
  return [...groups.values()]
}
