import { DatasetType } from '../codes/DatasetType'
import type { Feature } from '../data/types'
import { layerSystem } from '../document/layerSystem'
import type { ObjectStyle } from '../document/style'
import { awayFrom } from '../geometry/awayFrom'
import { boundsAround } from '../geometry/bounds'
import { linesOf } from '../geometry/lines'
import { isRegion } from '../geometry/region'
import type { Position } from '../geometry/types'
import { plotFaces } from '../plot/plotGeometry'
import type { Session } from '../session'
import { perMillimetre } from '../symbols/paths'
import type { DrawnMap, Touch } from '../view/types'
import { type EditLayer, editLayer } from './EditLayer'
import { isOnText } from './isOnText'
import type { PendingEdit } from './PendingEdit'
import { shownFeatures } from './shownFeatures'
import { touchableLayers } from './touchableLayers'

export interface Touched {
  layer: EditLayer
  feature: Feature
}

/** More objects than this never lie under one finger. */
const most = 200

/**
 * The object under a finger: of the topmost layer that has one there. Within a layer texts, points and lines
 * come before the regions around them.
 */
export async function objectAt(
  session: Session,
  pending: PendingEdit,
  touch: Touch,
  wanted: (touched: Touched) => boolean = () => true,
): Promise<Touched | null> {
  const { document, view } = session
  if (!document || !view) return null
  for (const { name } of touchableLayers(document, view.scale())) {
    const layer = await editLayer(session, name).catch(() => null)
    // A layer whose data are missing must not keep the others from being touched.
    if (!layer) continue
    const found = [
      ...(await textsAt(session, view, pending, layer, touch)),
      ...(await shapesAt(session, pending, layer, touch)),
    ].filter((touched) => wanted(touched))
    if (found.length > 0) return found[0]
  }
  return null
}

async function shapesAt(
  session: Session,
  pending: PendingEdit,
  layer: EditLayer,
  touch: Touch,
): Promise<Touched[]> {
  const area = boundsAround(touch.map, touch.tolerance * 2)
  const kept = await session.data.featuresIn(layer.ref, area, layerSystem(session.document!), most)
  const shown = await shownFeatures(session, layer, kept)
  const features = [...pending.features(layer), ...shown.filter(({ id }) => !pending.touches(layer, id))]
  return features
    .filter(({ geometry, text }) => geometry && text === undefined)
    .map((feature) => ({ layer, feature, away: fingerAway(layer, feature, touch, session.view!.pixel()) }))
    .filter(({ away }) => away <= 1)
    .sort((a, b) => a.away - b.away)
}

/** 0 right on the object, 1 at the edge of the finger. A region is only what nothing else is in front of. */
function fingerAway(layer: EditLayer, { geometry, style }: Feature, touch: Touch, pixel: number): number {
  const shown = layer.toMap(geometry!)
  const away = awayFrom(shown, touch.map)
  const faces = style?.plot && plotFaces(shown)
  if (faces && awayFrom(faces, touch.map) === 0) return Math.min(1, away / touch.tolerance)
  if (isRegion(geometry!)) return away === 0 ? 1 : away / touch.tolerance + 0.5
  const size = geometry!.type.endsWith('Point') ? (style?.marker?.size ?? layer.layer.style.marker.size) : 0
  return Math.max(0, away - (size / 2) * perMillimetre * pixel) / touch.tolerance
}

/** A text is touched anywhere on its box, which may reach far from its position. */
async function textsAt(
  session: Session,
  view: DrawnMap,
  pending: PendingEdit,
  layer: EditLayer,
  touch: Touch,
): Promise<Touched[]> {
  const { type, style, filter } = layer.layer
  if (type !== DatasetType.TEXT && type !== DatasetType.CAD) return []
  const query = { bounds: view.bounds(), crs: layerSystem(session.document!), pixel: view.pixel(), filter }
  const block = await session.data.view(layer.ref, query)
  const touches = (words: string | null | undefined, own: ObjectStyle | null | undefined, at: Position) =>
    Boolean(words && isOnText(session, words, { ...style.text, ...own?.text }, at, touch))
  const ids = [...block.ids].filter((id, n) => {
    const first = 2 * block.parts[block.objects[n]]
    const at = [block.coordinates[first], block.coordinates[first + 1]]
    return !pending.touches(layer, id) && touches(block.texts?.[n], block.styles?.[n], at)
  })
  const features = [
    ...pending.features(layer).filter(({ text, style, geometry }) => {
      const [[at]] = geometry ? linesOf(layer.toMap(geometry)) : [[[0, 0]]]
      return touches(text, style, at)
    }),
    ...(ids.length > 0 ? await session.data.features(layer.ref, ids.reverse()) : []),
  ]
  return features.map((feature) => ({ layer, feature }))
}
