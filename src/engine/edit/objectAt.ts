import { DatasetType } from '../codes/DatasetType'
import type { Feature } from '../data/types'
import { isMarks } from '../document/layerOrder'
import { layerSystem } from '../document/layerSystem'
import type { ObjectStyle } from '../document/style'
import { awayFrom } from '../geometry/awayFrom'
import { boundsAround } from '../geometry/bounds'
import { linesOf } from '../geometry/lines'
import { isRegion } from '../geometry/region'
import type { Position } from '../geometry/types'
import { plotFaces } from '../plot/plotGeometry'
import type { Session } from '../session'
import { askShown } from '../theme/askShown'
import { showsObjects } from '../theme/themeKinds'
import { contains } from '../view/camera'
import type { Hit } from '../view/paint/picture'
import type { DrawnMap, LayerHits, Touch } from '../view/types'
import { type EditLayer, editLayer } from './EditLayer'
import { fromMiddleOfText } from './fromMiddleOfText'
import { markerRadius } from './markerRadius'
import type { PendingEdit } from './PendingEdit'
import { touchableLayers } from './touchableLayers'

export interface Touched {
  layer: EditLayer
  feature: Feature
}

interface Found extends Touched {
  /** What comes first, number by number: what it is, how far beside it the finger lies, and how far from its middle. */
  rank: readonly [kind: number, beside: number, fromMiddle: number]
}

/** Whatever is larger can be touched elsewhere, and what can't be seen is rarely meant. */
const kinds = { small: 0, line: 1, region: 2, unseen: 3 }

/** More objects than this never lie under one finger. */
const most = 200

/** What a touch is meant for comes before all else under the finger. */
export type Meant = 'mark' | 'plot' | 'region'

const isMeant: Record<Meant, (touched: Touched) => boolean> = {
  mark: ({ layer }) => isMarks(layer.layer),
  plot: ({ feature }) => feature.style?.plot !== undefined,
  region: ({ feature }) => feature.geometry !== null && isRegion(feature.geometry),
}

/**
 * The object under a finger, whatever layer it is in: points and texts before lines, these before regions, and of each the
 * nearest. Where two are equally near, the one that is drawn on top.
 */
export async function objectAt(
  session: Session,
  pending: PendingEdit,
  touch: Touch,
  wanted: (touched: Touched) => boolean = () => true,
  meant?: Meant,
): Promise<Touched | null> {
  const { document, view } = session
  if (!document || !view) return null
  const { clip } = document.settings
  const isCutOff = clip !== null && !contains(clip, boundsAround(touch.map, 0))
  // Whatever happens to the picture, what is stored can still be touched.
  const painted = await view.hitsAt(touch.map, touch.tolerance / view.pixel()).catch(() => null)
  const inLayer = async (name: string): Promise<Found[]> => {
    const layer = await editLayer(session, name)
    const { hits, withoutRoom, isCovered } = painted?.get(name) ?? nothingPainted
    // What is being edited lies above the map.
    const last = (found: Found[]) =>
      found.map((each) => (pending.touches(layer, each.feature.id) ? each : unseen(each)))
    const [texts, drawn, shapes] = await Promise.all([
      textsAt(session, view, pending, layer, touch),
      paintedAt(session, pending, layer, hits),
      shapesAt(session, view, pending, layer, touch),
    ])
    const words = texts.filter(({ feature }) => !withoutRoom.includes(feature.id))
    const seen = [...words, ...drawn, ...(showsObjects(layer.layer.theme) ? shapes : last(shapes))]
    return isCovered || isCutOff ? last(seen) : seen
  }
  const found = await Promise.all(
    // A layer whose data are missing must not keep the others from being touched.
    touchableLayers(document, view.scale()).map(({ name }) => inLayer(name).catch(() => [])),
  )
  const nearest = found.flat().filter(wanted).sort(nearestFirst)
  const first = (meant && nearest.find(isMeant[meant])) ?? nearest[0]
  return first ? { layer: first.layer, feature: first.feature } : null
}

const nothingPainted: LayerHits = { hits: [], withoutRoom: [], isCovered: false }

const unseen = ({ rank: [, ...others], ...touched }: Found): Found => ({
  ...touched,
  rank: [kinds.unseen, ...others],
})

const nearestFirst = ({ rank: a }: Found, { rank: b }: Found) => a[0] - b[0] || a[1] - b[1] || a[2] - b[2]

/**
 * What reaches far from the place that is stored: large markers, wide lines, and whatever a theme draws for an object.
 */
async function paintedAt(
  session: Session,
  pending: PendingEdit,
  layer: EditLayer,
  hits: readonly Hit[],
): Promise<Found[]> {
  const nearest = hits
    .filter(({ id }) => !pending.touches(layer, id))
    .sort((a, b) => a.beside - b.beside || a.fromMiddle - b.fromMiddle)
    .slice(0, most)
  if (!nearest.length) return []
  const features = await session.data.features(
    layer.ref,
    nearest.map(({ id }) => id),
  )
  const byId = new Map(features.map((feature) => [feature.id, feature]))
  const pixel = session.view!.pixel()
  return nearest.flatMap(({ id, isLine, beside, fromMiddle }) => {
    const feature = byId.get(id)
    const kind = isLine ? kinds.line : kinds.small
    return feature ? { layer, feature, rank: [kind, beside * pixel, fromMiddle * pixel] as const } : []
  })
}

async function shapesAt(
  session: Session,
  view: DrawnMap,
  pending: PendingEdit,
  layer: EditLayer,
  touch: Touch,
): Promise<Found[]> {
  const area = boundsAround(touch.map, touch.tolerance * 2)
  const shown = await askShown(layer.layer, (filter) =>
    session.data.featuresIn(layer.ref, area, layerSystem(session.document!), most, filter),
  )
  const features = [...pending.features(layer), ...shown.filter(({ id }) => !pending.touches(layer, id))]
  return features
    .filter(({ geometry, text }) => geometry && text === undefined)
    .map((feature) => ({ layer, feature, rank: rankOf(layer, feature, touch, view.pixel()) }))
    .filter(({ rank: [, beside] }) => beside <= touch.tolerance)
}

function rankOf(layer: EditLayer, feature: Feature, { map, tolerance }: Touch, pixel: number): Found['rank'] {
  const { geometry, style } = feature
  const shown = layer.toMap(geometry!)
  const away = awayFrom(shown, map)
  // Whoever touches beside a region mostly means something else.
  if (isRegion(geometry!)) return [kinds.region, 2 * away, 0]
  if (geometry!.type.endsWith('Point'))
    return [kinds.small, Math.max(0, away - markerRadius(layer, feature, pixel)), away]
  const faces = style?.plot && plotFaces(shown)
  const isOnFace = away > tolerance && faces && awayFrom(faces, map) === 0
  return isOnFace ? [kinds.region, 0, 0] : [kinds.line, away, 0]
}

/** A text is touched anywhere on its box, which may reach far from its position. */
async function textsAt(
  session: Session,
  view: DrawnMap,
  pending: PendingEdit,
  layer: EditLayer,
  touch: Touch,
): Promise<Found[]> {
  const { type, style } = layer.layer
  if (type !== DatasetType.TEXT && type !== DatasetType.CAD) return []
  const query = { bounds: view.bounds(), crs: layerSystem(session.document!), pixel: view.pixel() }
  const block = await askShown(layer.layer, (filter) => session.data.view(layer.ref, { ...query, filter }))
  const fromMiddle = (words: string | null | undefined, own: ObjectStyle | null | undefined, at: Position) =>
    words ? fromMiddleOfText(session, words, { ...style.text, ...own?.text }, at, touch) : Infinity
  const touched = new Map<number, number>()
  for (const [n, id] of [...block.ids].entries()) {
    const first = 2 * block.parts[block.objects[n]]
    const at = [block.coordinates[first], block.coordinates[first + 1]]
    const away = fromMiddle(block.texts?.[n], block.styles?.[n], at)
    if (away < Infinity && !pending.touches(layer, id)) touched.set(id, away)
  }
  const stored = touched.size > 0 ? await session.data.features(layer.ref, [...touched.keys()].reverse()) : []
  const found = [
    ...pending.features(layer).map((feature) => {
      const [[at]] = feature.geometry ? linesOf(layer.toMap(feature.geometry)) : [[[0, 0]]]
      return { feature, away: fromMiddle(feature.text, feature.style, at) }
    }),
    ...stored.map((feature) => ({ feature, away: touched.get(feature.id)! })),
  ]
  return found
    .filter(({ away }) => away < Infinity)
    .map(({ feature, away }) => ({ layer, feature, rank: [kinds.small, 0, away * view.pixel()] }))
}
