/*
 * Reads and changes the look of layers in the session's document. Setters come from small
 * factories that find the layer by name, check its kind, turn the caller's value into changed
 * fields and hand a whole new layer to the session. Getters read the present document at each
 * call, so nothing can go stale here. The one state kept between calls ties each look handed out
 * to the document it was read from, which is needed to give that look back. Single texts are
 * passed on to the mark style operations.
 */
import { changeLayer, findLayer } from '../document/layerTree'
import {
  alignmentOf,
  colorOf,
  held,
  number,
  opacityOf,
  positive,
  transparencyOf,
} from '../document/lookValues'
import type { Gradient, Style, TextStyle } from '../document/style'
import { styledBy } from '../document/styleRecord'
import type { MapDocument, MapLayer, RasterLayer, VectorLayer } from '../document/types'
import type { MapSession, Session } from '../session'
import { documentOf } from '../session/place'
import { createMarkStyleOperations, objectStyler, styleOf } from './markStyles'

/** All of a layer's look, to be given back unchanged. */
type LayerLook = Pick<MapLayer, 'opacity'> &
  Partial<Pick<VectorLayer, 'style'>> &
  Partial<Pick<RasterLayer, Picture>>
/**
 * These fields lie directly on a raster layer, not in a style. `lookOf` has to copy the same ones:
 * the look's type makes them optional, so the type checker would not notice one left out.
 */
type Picture = 'brightness' | 'contrast' | 'displayMode' | 'stretchType' | 'noData'

/**
 * The names are matched exactly: `BOLD` is found, `bold` is refused.
 */
const faces: Record<string, keyof TextStyle> = {
  BOLD: 'bold',
  ITALIC: 'italic',
  UNDERLINE: 'underline',
  STRIKEOUT: 'strikeout',
  SHADOW: 'shadow',
  OUTLINE: 'outline',
}

/**
 * The look of ordinary layers. Sizes are millimetres, angles degrees; what callers name a rate of opacity or an
 * alpha is transparency in percent. While a finger still looks for a value, each one it passes is a `trial`.
 */
export function createOCartography(session: Session) {
  // The layer is looked up anew at each call, since every change puts a new layer object into the
  // document. What is thrown here reaches callers as a rejected promise, because the operations
  // that use it are async.
  const vector = (name: string): VectorLayer => {
    const { layer } = findLayer(documentOf(session), name)
    if (layer.kind !== 'vector') throw new Error(`"${name}" has no objects to style`)
    return layer
  }
  const raster = (name: string): RasterLayer => {
    const { layer } = findLayer(documentOf(session), name)
    if (layer.kind !== 'raster') throw new Error(`"${name}" is no picture`)
    return layer
  }
  // `next` replaces the layer whole, whatever stands there by then. So the layer must be read and
  // changed without an `await` in between, or a change made meanwhile would be lost.
  const change = (layer: MapLayer, next: MapLayer, trial?: boolean) =>
    session.change((document) => changeLayer(document, pathOf(session, layer), () => next), { trial })
  // Builds a setter for one part of a vector layer's style. `how` returns just the fields that
  // change and gets the part as it is now, which the switching of font faces needs. For
  // `setMarkerSize(12, name)` it returns `{ size: 12 }`, which is laid over the marker while its
  // colour, angle and opacity stay.
  const styled =
    <Part extends keyof Style, Value>(
      part: Part,
      how: (value: Value, now: Style[Part]) => Partial<Style[Part]>,
    ) =>
    async (value: Value, name: string, trial?: boolean) => {
      const layer = vector(name)
      // `how` also checks the value. When it throws, `change` has not been called yet, so document
      // and history stay as they were.
      const style = { ...layer.style, [part]: { ...layer.style[part], ...how(value, layer.style[part]) } }
      change(layer, { ...layer, style }, trial)
      return true
    }
  // The counterpart for raster layers: the fields go onto the layer itself, since a picture has no
  // style parts.
  const pictured =
    <Value>(how: (value: Value) => Partial<RasterLayer>) =>
    async (value: Value, name: string, trial?: boolean) => {
      const layer = raster(name)
      change(layer, { ...layer, ...how(value) }, trial)
      return true
    }
  const gradient = (kind?: Gradient) => async (name: string) => {
    const layer = vector(name)
    // Without a kind the key is left out of the new fill altogether, not set to undefined.
    const { gradient: _, ...plain } = layer.style.fill
    const fill = kind ? { ...plain, gradient: kind } : plain
    change(layer, { ...layer, style: { ...layer.style, fill } })
    return true
  }
  // Counts from 0 through the top level of the map, so layers within a group are not reached. An
  // index outside the list throws. The setter then finds the layer again by its name.
  const byIndex =
    (set: (value: number, name: string) => Promise<boolean>) => async (value: number, index: number) => {
      const layer = documentOf(session).layers[index]
      if (!layer) throw new Error(`The map has no layer ${index}`)
      return set(value, layer.name)
    }

  // These two have names of their own because the variants by index call them as well.
  const setLineSymbolID = styled('line', (symbol: number) => ({ symbol: number(symbol) }))
  const setLineWidth = styled('line', (width: number) => ({ width: positive(width) }))

  const ofText = createMarkStyleOperations(session)
  const restyled = objectStyler(session)

  /** The map that each look was taken from. */
  const origins = new WeakMap<object, MapDocument>()

  return {
    async getLayerStyle(name: string): Promise<LayerLook> {
      const document = documentOf(session)
      const look = lookOf(findLayer(document, name).layer)
      // The look object itself is the key. A copy of it, for instance one that went through JSON,
      // has no origin here.
      origins.set(look, document)
      return look
    },
    /** Gives back a look of before. The steps since it was taken are gone, for undo and redo alike. */
    async setLayerStyle(name: string, look: object) {
      const document = documentOf(session)
      const { layer, path } = findLayer(document, name)
      // Only the look of a vector layer has a `style`, so its presence has to agree with the
      // layer's kind.
      if ('style' in look !== (layer.kind === 'vector')) throw new Error(`This is not a look for "${name}"`)
      // Fields that a look doesn't hold, such as name and visibility, stay as they are now. The
      // clone keeps the caller's object apart from the document, so it can be changed or given
      // back again later.
      const before = changeLayer(document, path, () => ({ ...layer, ...structuredClone(look) }) as MapLayer)
      // The document that the look was read from goes along, so that the session can tell which
      // steps came after it.
      session.restore(before, origins.get(look))
      return true
    },

    setMakerSymbolID: styled('marker', (symbol: number) => ({ symbol: number(symbol) })),
    setMarkerSize: styled('marker', (size: number) => ({ size: positive(size) })),
    getMarkerSize: async (name: string) => vector(name).style.marker.size,
    setMarkerColor: styled('marker', (color: string) => ({ color: colorOf(color) })),
    setMarkerAngle: styled('marker', (angle: number) => ({ angle: number(angle) })),
    getMarkerAngle: async (name: string) => vector(name).style.marker.angle,
    setMarkerAlpha: styled('marker', (percent: number) => ({ opacity: opacityOf(percent) })),
    // An opacity of 0.7 is read as 30.
    getMarkerAlpha: async (name: string) => transparencyOf(vector(name).style.marker.opacity),

    setLineSymbolID,
    setLineWidth,
    getLineWidth: async (name: string) => vector(name).style.line.width,
    setLineColor: styled('line', (color: string) => ({ color: colorOf(color) })),
    setLineSymbolIDByIndex: byIndex(setLineSymbolID),
    setLineWidthByIndex: byIndex(setLineWidth),

    setFillSymbolID: styled('fill', (symbol: number) => ({ symbol: number(symbol) })),
    setFillForeColor: styled('fill', (color: string) => ({ color: colorOf(color) })),
    setFillBackColor: styled('fill', (color: string) => ({ back: colorOf(color) })),
    setFillBorderColor: styled('line', (color: string) => ({ color: colorOf(color) })),
    setFillOpaqueRate: styled('fill', (percent: number) => ({ opacity: opacityOf(percent) })),
    getFillOpaqueRate: async (name: string) => transparencyOf(vector(name).style.fill.opacity),

    setFillLinearGradient: gradient('linear'),
    setFillRadialGradient: gradient('radial'),
    setFillSquareGradient: gradient('square'),
    setFillNoneGradient: gradient(),

    setGridOpaqueRate: pictured((percent: number) => ({ opacity: opacityOf(percent) })),
    // Taken from the layer's own opacity, the same field that a look carries.
    getGridOpaqueRate: async (name: string) => transparencyOf(raster(name).opacity),
    setGridContrast: pictured((contrast: number) => ({ contrast: held(contrast, -100, 100) })),
    getGridContrast: async (name: string) => raster(name).contrast,
    setGridBrightness: pictured((brightness: number) => ({ brightness: held(brightness, -100, 100) })),
    getGridBrightness: async (name: string) => raster(name).brightness,

    getTextSizeOfLayer: async (name: string) => vector(name).style.text.size,
    setTextSizeOfLayer: styled('text', (size: number) => ({ size: positive(size) })),
    getTextAngleOfLayer: async (name: string) => vector(name).style.text.angle,
    setTextAngleOfLayer: styled('text', (angle: number) => ({ angle: number(angle) })),
    /** The same face a second time takes it away again. */
    setTextFontOfLayer: styled('text', (face: string, now) => {
      const key = faces[face]
      if (!key) throw new Error(`"${face}" is no font face`)
      // A face that was never set is undefined and counts as off. `BOLD` thus gives `{ bold: true
      // }` the first time and `{ bold: false }` the second.
      return { [key]: !now[key] }
    }),
    setTextColorOfLayer: styled('text', (color: string) => ({ color: colorOf(color) })),

    // Of one text: by a value, the layer and the text's id.
    setTextFont: ofText.setTaggingTextFont,
    setTextFontSize: ofText.setTaggingTextSize,
    setTextFontColor: ofText.setTaggingTextColor,
    setTextFontRotation: ofText.setTaggingTextAngle,
    setTextFontPosition: restyled((code: number) => ({ text: { alignment: alignmentOf(code) } })),
    setTextStyle: restyled((style: string, object) => ({
      text: styledBy(styleOf(object), style).text,
    })),
  }
}

/**
 * Takes out of a layer what `setLayerStyle` may lay over it again.
 */
function lookOf(layer: MapLayer): LayerLook {
  const { opacity } = layer
  // Without the clone, a caller who edits the look would edit the document's own style, past the
  // history.
  if (layer.kind === 'vector') return structuredClone({ opacity, style: layer.style })
  // A group, for example, has nothing but its opacity.
  if (layer.kind !== 'raster') return { opacity }
  const { brightness, contrast, displayMode, stretchType, noData } = layer
  // Fields that are not set are listed too, as undefined, so that giving the look back clears what
  // was set since.
  return { opacity, brightness, contrast, displayMode, stretchType, noData }
}

/** A layer is found by its name, and changed where it stands. */
const pathOf = (session: MapSession, layer: MapLayer) => findLayer(documentOf(session), layer.name).path
