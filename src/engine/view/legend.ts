import { DatasetType } from '../codes/DatasetType'
import type { DataLayer, MapDocument, VectorLayer } from '../document/types'
import { drawSample, type SampleKind } from '../symbols/drawSample'
import type { ThemeLegendItem } from '../theme/ThemeKind'
import { kindOf, themeOf } from '../theme/themeKinds'
import { flatLayers, seenAt } from './flatLayers'
import { inksOf, type Tone, tonedGround } from './paint/tone'
import { merged } from './paint/VectorPainting'

export interface LegendItem {
  /** 3 stands for a range of a theme. */
  type: number
  title: string
  /** A PNG picture as Base64 text. */
  image?: string
  /** In place of a picture. */
  color?: string
}

const size = { width: 60, height: 30, ratio: 2 }

/**
 * What is seen at this scale, the top layer first: layers of objects by the names that their users know, themes by their
 * classes.
 */
export function legendOf(document: MapDocument, scale: number): LegendItem[] {
  return flatLayers(document.layers)
    .filter((each) => seenAt(each, scale))
    .toReversed()
    .flatMap(({ layer }) => {
      const theme = themeOf(layer)
      const items = theme
        ? kindOf(theme).legend(theme)
        : layer.kind === 'vector'
          ? [{ title: titleOf(layer) }]
          : []
      return items.map((item) => itemOf(layer, item, document))
    })
}

function itemOf(layer: DataLayer, item: ThemeLegendItem, { settings }: MapDocument): LegendItem {
  const { title, isRange, color } = item
  const tone = { mode: settings.colorMode, fixed: settings.fixedColors }
  const common = { type: isRange ? 3 : 1, title }
  if (layer.kind === 'vector') return { ...common, image: pictureOf(layer, item, tone) }
  return color ? { ...common, color: tonedGround(color, tone.mode) } : common
}

/** What the user has called the layer, else its data. */
const titleOf = ({ caption, name, dataset }: VectorLayer) => (caption === name ? dataset : caption)

function pictureOf(layer: VectorLayer, { color, look = {}, sample }: ThemeLegendItem, tone: Tone): string {
  const canvas = globalThis.document.createElement('canvas')
  canvas.width = size.width * size.ratio
  canvas.height = size.height * size.ratio
  const context = canvas.getContext('2d')!
  context.scale(size.ratio, size.ratio)
  const kind = sample ?? sampleOf(layer.type)
  const { border, ...inks } = inksOf(merged(layer.style, color ? { ...look, [kind]: { color } } : look), tone)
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
