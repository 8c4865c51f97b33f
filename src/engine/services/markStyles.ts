import { colorOf, number, opacityOf, positive, transparencyOf } from '../document/lookValues'
import type { ObjectStyle, Style, TextStyle } from '../document/style'
import { editorOf } from '../edit/Editor'
import type { Touched } from '../edit/objectAt'
import type { Session } from '../session'
import { merged } from '../view/paint/VectorPainting'

/** The kinds of font that a text can have, as callers name them. */
const fonts = {
  BOLD: 'bold',
  ITALIC: 'italic',
  UNDERLINE: 'underline',
  STRIKEOUT: 'strikeout',
  SHADOW: 'shadow',
  OUTLINE: 'outline',
} as const satisfies Record<string, keyof TextStyle>

/** Makes operations that change the look of one object: by a value, the layer's path and the object's id. */
export function objectStyler(session: Session) {
  const editor = editorOf(session)
  return <T>(change: (value: T, object: Touched) => ObjectStyle) =>
    (value: T, layerPath: string, id: number): Promise<boolean> =>
      editor.restyle(layerPath, id, (object) => joined(object.feature.style, change(value, object)))
}

/**
 * The look of single marks, read and written at once. Sizes and widths are millimetres, angles degrees,
 * transparency is percent, and the colour "NULL" is none.
 */
export function createMarkStyleOperations(session: Session) {
  const editor = editorOf(session)
  const setter = objectStyler(session)
  const getter =
    (read: (style: Style, object: Touched) => number) =>
    async (layerPath: string, id: number): Promise<number> => {
      const object = await editor.find(layerPath, id)
      if (!object) throw new Error(`"${layerPath}" has no object ${id}`)
      return read(styleOf(object), object)
    }
  return {
    setTaggingSymbolID: setter((symbol: number, object) => ({
      [partOf(object)]: { symbol: number(symbol) },
    })),
    setTaggingMarkerColor: setter((value: string) => ({ marker: { color: colorOf(value) } })),
    setTaggingLineColor: setter((value: string) => ({ line: { color: colorOf(value) } })),
    setTaggingFillForeColor: setter((value: string) => ({ fill: { color: colorOf(value) } })),
    setTaggingTextColor: setter((value: string) => ({ text: { color: colorOf(value) } })),
    setTaggingMarkerSize: setter((size: number) => ({ marker: { size: positive(size) } })),
    setTaggingLineWidth: setter((width: number) => ({ line: { width: positive(width) } })),
    setTaggingAngle: setter((angle: number) => ({ marker: { angle: number(angle) } })),
    setTaggingAlpha: setter((percent: number, object) => ({
      [partOf(object)]: { opacity: opacityOf(percent) },
    })),
    setTaggingTextSize: setter((size: number) => ({ text: { size: positive(size) } })),
    setTaggingTextAngle: setter((angle: number) => ({ text: { angle: number(angle) } })),
    /** Switches one kind of font on or off. */
    setTaggingTextFont: setter((font: keyof typeof fonts, object) => {
      const kind = fonts[font]
      if (!kind) throw new Error(`There is no font style ${font}`)
      return { text: { [kind]: !styleOf(object).text[kind] } }
    }),

    getTaggingMarkerSize: getter(({ marker }) => marker.size),
    getTaggingLineWidth: getter(({ line }) => line.width),
    getTaggingAngle: getter(({ marker }) => marker.angle),
    getTaggingAlpha: getter((style, object) => transparencyOf(style[partOf(object)].opacity)),
    getTaggingTextSize: getter(({ text }) => text.size),
    getTaggingTextAngle: getter(({ text }) => text.angle),
  }
}

/** The part of a style that an object of this shape is known by. */
function partOf({ feature: { geometry } }: Touched): 'marker' | 'line' | 'fill' {
  if (geometry?.type.endsWith('Polygon')) return 'fill'
  return geometry?.type.endsWith('LineString') ? 'line' : 'marker'
}

export const styleOf = ({ layer, feature }: Touched): Style => merged(layer.layer.style, feature.style ?? {})

function joined(own: ObjectStyle = {}, change: ObjectStyle): ObjectStyle {
  const parts = Object.keys(change) as (keyof ObjectStyle)[]
  return { ...own, ...Object.fromEntries(parts.map((part) => [part, { ...own[part], ...change[part] }])) }
}
