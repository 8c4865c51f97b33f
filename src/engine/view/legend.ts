import { DatasetType } from '../codes/DatasetType'
import { isNamed } from '../document/isNamed'
import type { Style } from '../document/style'
import type { DataLayer, MapDocument, VectorLayer } from '../document/types'
import type { SampleKind } from '../symbols/drawSample'
import { samplePicture } from '../symbols/samplePicture'
import type { ThemeLegendItem } from '../theme/ThemeKind'
import { kindOf, themeOf } from '../theme/themeKinds'
import { flatLayers, seenAt } from './flatLayers'
import { inksOf, lightness, parse, type Tone, tonedGround } from './paint/tone'
import { merged } from './paint/VectorPainting'

export interface LegendItem {
  /** In this order they are shown. */
  type: (typeof types)[keyof typeof types]
  title: string
  /** The datasource of the dataset after which the item is called. */
  alias?: string
  /** A PNG picture as Base64 text. */
  image?: string
  /** In place of a picture. An item with neither says what those after it tell of. */
  color?: string
}

/** Whoever looks at a thematic map asks for its classes first. */
const types = { theme: 3, layer: 4 } as const

const size = { width: 60, height: 30, ratio: 2 }

/**
 * What is seen at this scale, the top layer first: layers of objects by the names that their users know, themes by their
 * classes.
 */
export function legendOf(document: MapDocument, scale: number): LegendItem[] {
  return flatLayers(document.layers)
    .filter((each) => seenAt(each, scale))
    .toReversed()
    .flatMap(({ layer }): LegendItem[] => {
      const theme = themeOf(layer)
      if (!theme)
        return layer.kind === 'vector'
          ? [{ type: types.layer, ...sampleIn(document, layer, { title: '' }), ...namedAfter(layer) }]
          : []
      const items = kindOf(theme)
        .legend(theme)
        .map((item) => ({ type: types.theme, ...sampleIn(document, layer, item) }))
      const heading = namedAfter(layer, 'field' in theme ? theme.field : undefined)
      return items.length > 0 ? [{ type: types.theme, ...heading }, ...items] : []
    })
}

function sampleIn({ settings }: MapDocument, layer: DataLayer, item: ThemeLegendItem) {
  const { title, color } = item
  const tone = { mode: settings.colorMode, fixed: settings.fixedColors }
  if (layer.kind === 'vector') return { title, image: pictureOf(layer, item, tone) }
  return color ? { title, color: tonedGround(color, tone.mode) } : { title }
}

/** What the user has called the layer, else what it tells of, else its data. */
function namedAfter(layer: DataLayer, field?: string) {
  if (isNamed(layer)) return { title: layer.caption }
  return field ? { title: field } : { title: layer.dataset, alias: layer.alias }
}

function pictureOf(layer: VectorLayer, { color, look = {}, sample }: ThemeLegendItem, tone: Tone): string {
  const kind = sample ?? sampleOf(layer.type)
  const { border, ...inks } = inksOf(
    merged(layer.style, color ? { ...look, [kind]: { ...look[kind], color } } : look),
    tone,
  )
  const style = kind === 'fill' ? { ...inks, line: border } : inks
  const address = samplePicture(kind, style, size, { ground: isPale(kind, style) ? shade : undefined })
  return address.slice('data:image/png;base64,'.length)
}

/** Behind samples that nobody would see on white paper. */
const shade = '#8D99A8'

function isPale(kind: SampleKind, style: Style): boolean {
  const colors = [style[kind].color, ...(kind === 'fill' ? [style.line.color] : [])]
  return colors.every((color) => !color || lightness(parse(color)) > 0.93)
}

const lines: number[] = [DatasetType.LINE, DatasetType.LINE3D, DatasetType.LineZ, DatasetType.Network]
const regions: number[] = [DatasetType.REGION, DatasetType.REGION3D, DatasetType.RegionZ]

/** What a layer of this kind of dataset is drawn with. */
export function sampleOf(type: number): SampleKind {
  if (type === DatasetType.TEXT) return 'text'
  return lines.includes(type) ? 'line' : regions.includes(type) ? 'fill' : 'marker'
}
