import { DatasetType } from '../codes/DatasetType'
import type { MapDocument, VectorLayer } from '../document/types'
import { drawSample, type SampleKind } from '../symbols/drawSample'
import { flatLayers, seenAt } from './flatLayers'
import { inksOf } from './paint/tone'

export interface LegendItem {
  /** 3 stands for a range of a theme. */
  type: number
  title: string
  /** A PNG picture as Base64 text. */
  image: string
}

const size = { width: 60, height: 30, ratio: 2 }

/** One item for each layer of objects that is seen at this scale, the top one first, by the names that its users know. */
export function legendOf(document: MapDocument, scale: number): LegendItem[] {
  return flatLayers(document.layers)
    .filter((each) => seenAt(each, scale))
    .toReversed()
    .flatMap(({ layer }) =>
      layer.kind === 'vector' ? [{ type: 1, title: titleOf(layer), image: pictureOf(layer, document) }] : [],
    )
}

/** What the user has called the layer, else its data. */
const titleOf = ({ caption, name, dataset }: VectorLayer) => (caption === name ? dataset : caption)

function pictureOf(layer: VectorLayer, { settings }: MapDocument): string {
  const canvas = globalThis.document.createElement('canvas')
  canvas.width = size.width * size.ratio
  canvas.height = size.height * size.ratio
  const context = canvas.getContext('2d')!
  context.scale(size.ratio, size.ratio)
  const kind = sampleOf(layer.type)
  const { border, ...inks } = inksOf(layer.style, { mode: settings.colorMode, fixed: settings.fixedColors })
  drawSample(context, kind, { ...inks, line: kind === 'fill' ? border : inks.line }, size)
  return canvas.toDataURL('image/png').slice('data:image/png;base64,'.length)
}

const lines: number[] = [DatasetType.LINE, DatasetType.LINE3D, DatasetType.LineZ, DatasetType.Network]
const regions: number[] = [DatasetType.REGION, DatasetType.REGION3D, DatasetType.RegionZ]

/** What a layer of this kind of dataset is drawn with. */
export function sampleOf(type: number): SampleKind {
  if (type === DatasetType.TEXT) return 'text'
  return lines.includes(type) ? 'line' : regions.includes(type) ? 'fill' : 'marker'
}
