/**
 * Objects of a cowork in the open map's data. Each is known by its layer, a number and the member who drew it; both stand in
 * its fields "geoID" and "userID". An object that was there before the cowork has no owner and its own number.
 */
import { FieldType } from '../codes/FieldType'
import { plainField } from '../data/plainField'
import type { Feature } from '../data/types'
import { layersShowing } from '../document/layersShowing'
import { allLayers, type PlacedLayer } from '../document/layerTree'
import { type EditLayer, editLayer } from '../edit/EditLayer'
import { shownPlotLayer } from '../plot/plotLayer'
import { isPlotDataset } from '../plot/plotNames'
import type { Session } from '../session'

export interface SharedKey {
  id: number
  /** Empty for what nobody has drawn in a cowork. */
  owner: string
}

const keyFields = [plainField('geoID', FieldType.INT64), plainField('userID', FieldType.TEXT)]

export const keyValues = ({ id, owner }: SharedKey) => ({ geoID: id, userID: owner })

export const isOwnMarks = ({ alias }: { alias: string }) => /^Label_.*#$/.test(alias)

/** The layer that a member means; nothing where this map has none. One's own marks are nobody else's. */
export async function sharedLayer(session: Session, layerPath: string): Promise<EditLayer | undefined> {
  try {
    const layer = await editLayer(session, layerPath)
    return isOwnMarks(layer.layer) ? undefined : layer
  } catch (error) {
    if ((error as Error).name !== 'NotFound') throw error
    // Each map has made the layer of its plot symbols by itself.
    const plots = isPlotDataset(layerPath) && session.document && shownPlotLayer(session.document)
    const found = plots || sameData(session, layerPath)
    return found && !isOwnMarks(found.layer) ? editLayer(session, found.path) : undefined
  }
}

/** A member may show some data in nothing but a theme of their own: its name is numbered. */
const sameData = ({ document }: Session, layerPath: string) =>
  allLayers(document?.layers ?? []).flatMap(({ layer, path }) =>
    layer.kind === 'vector' && `${layer.dataset}@${layer.alias}` === layerPath.replace(/#\d+(?=@[^@]*$)/, '')
      ? [{ layer, path }]
      : [],
  )[0]

/**
 * The layer by which members hear of an object. It may have been touched in a theme that no other map has: of the layers that
 * show the same data the first one has the shortest name.
 */
export function toldLayer({ document }: Session, { ref, ...touched }: EditLayer): PlacedLayer {
  const showing = document ? layersShowing(document, ref) : []
  return [...showing, touched].sort((a, b) => a.layer.name.length - b.layer.name.length)[0]
}

export async function findShared(
  { data }: Session,
  { ref }: EditLayer,
  { id, owner }: SharedKey,
): Promise<Feature | undefined> {
  const fields = await data.fields(ref)
  if (keyFields.every(({ name }) => fields.some((field) => field.name === name))) {
    const filter = `geoID = ${Number(id)} and userID = '${owner.replaceAll("'", "''")}'`
    const { rows } = await data.records(ref, { page: 0, size: 1, filter })
    if (rows.length > 0) return (await data.features(ref, [Number(rows[0][0])]))[0]
  }
  if (owner) return undefined
  const [found] = await data.features(ref, [Number(id)])
  return found?.values.userID ? undefined : found
}

export async function addKeyFields({ data }: Session, { ref }: EditLayer): Promise<void> {
  const fields = await data.fields(ref)
  for (const field of keyFields)
    if (!fields.some(({ name }) => name === field.name)) await data.addField(ref, field)
}
