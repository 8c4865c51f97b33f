/*
 * Keeps data blocks by name and paints pictures from them, layer by layer, into an image that is
 * handed over. A block has to be kept before a picture that names it is painted, or its layer is
 * skipped. Painting turns each layer into a Painting, lets the upper ones place their texts first,
 * draws from bottom to top and remembers vector paintings beside their block. hitsAt answers from
 * those remembered ones, so it refers to the last picture that used the block and finds nothing
 * before that.
 */
import type { ViewBlock } from '../../data/types'
import type { Context } from '../../symbols/paths'
import { drawWith } from '../../symbols/symbolSet'
import { fieldsOf, kindOf } from '../../theme/themeKinds'
import type { ObjectTheme } from '../../theme/types'
import { type Camera, toScreen } from '../camera'
import { paintWorld } from '../world/paintWorld'
import { paintRaster } from './paintRaster'
import type { PaintedBlock, PaintedLayer, Painter, Painting, PaintingTerms, Picture } from './picture'
import { Room } from './Room'
import { VectorPainting } from './VectorPainting'

/** Paints pictures on a canvas of its thread. */
export function canvasPainter(): Painter {
  const blocks: Blocks = new Map()
  return {
    async keep(name, block) {
      // New data keeps the layer object and the last painting, so hitsAt goes on answering from
      // the last painted picture until the next one.
      blocks.set(name, { layer: {}, ...blocks.get(name), data: block })
    },
    async drop(name) {
      blocks.delete(name)
    },
    async learn(libraries) {
      drawWith(libraries)
    },
    async paint(picture) {
      const { camera, ratio } = picture
      const canvas = new OffscreenCanvas(Math.round(camera.width * ratio), Math.round(camera.height * ratio))
      const context = canvas.getContext('2d')!
      context.scale(ratio, ratio)
      await paint(context, picture, blocks)
      return canvas.transferToImageBitmap()
    },
    hitsAt: async (names, place, reach) =>
      names.map((name) => {
        const last = blocks.get(name)?.last
        if (!last) return { hits: [], withoutRoom: [], hides: false, isWords: false }
        const { painting, camera, opacity } = last
        // place is in map coordinates and goes through the camera of that painting, not a newer
        // one.
        const point = toScreen(camera, place)
        const hides = opacity === 1 && painting.hides?.(point) === true
        const { withoutRoom = [], isWords = false } = painting
        return { hits: painting.hitsAt?.(point, reach) ?? [], withoutRoom, hides, isWords }
      }),
  }
}

/** What was kept under a name, with an object that stands for its layer and how that was painted last. */
type Blocks = Map<string, Kept>
interface Kept {
  layer: object
  data: PaintedBlock
  last?: { painting: Painting; camera: Camera; opacity: number }
}

async function paint(context: Context, picture: Picture, blocks: Blocks): Promise<void> {
  clip(context, picture)
  // A layer without a painting stays as null, so that a painting's place still finds its layer's
  // opacity below.
  const paintings = picture.layers.map((layer) => paintingOf(layer, picture, blocks))
  const room = new Room(picture.camera)
  if (!picture.look.overlap)
    for (const painting of paintings.toReversed()) painting?.placeTexts?.(context, room)
  const shown = paintings.flatMap((painting, place) => {
    const { opacity } = picture.layers[place]
    return painting && opacity > 0 ? [{ painting, opacity }] : []
  })
  // Words stay legible: no layer covers them.
  const words = shown.filter(({ painting }) => painting.isWords)
  for (const { painting, opacity } of [...shown.filter((each) => !words.includes(each)), ...words])
    if (opacity === 1) await painting.draw(context)
    else await drawThrough(context, picture.ratio, painting, opacity)
}

/** A layer is see-through as a whole: its objects don't shine through each other. */
async function drawThrough(
  context: Context,
  ratio: number,
  painting: Painting,
  opacity: number,
): Promise<void> {
  const sheet = new OffscreenCanvas(context.canvas.width, context.canvas.height)
  const drawing = sheet.getContext('2d')!
  drawing.scale(ratio, ratio)
  await painting.draw(drawing)
  // The sheet is drawn in full strength first and faded once: two objects on top of each other at
  // 0.5 thus cover 0.5, not 0.75.
  context.globalAlpha = opacity
  context.drawImage(sheet, 0, 0, sheet.width / ratio, sheet.height / ratio)
  context.globalAlpha = 1
}

function paintingOf(layer: PaintedLayer, picture: Picture, blocks: Blocks): Painting | null {
  if (layer.kind === 'world')
    return { draw: (context) => paintWorld(context, picture, layer.folder, layer.language) }
  const kept = blocks.get(layer.block)
  if (!kept) return null
  const { data } = kept
  if (layer.kind === 'vector') {
    const painting = vectorsOf(layer, picture, kept)
    // Written anew with each picture; if nothing was made, hitsAt gets empty answers rather than
    // those of an older picture.
    kept.last = painting ? { painting, camera: picture.camera, opacity: layer.opacity } : undefined
    return painting
  }
  if (data.kind === 'raster')
    return {
      draw(context) {
        for (const { block, bounds } of data.pieces) paintRaster(context, picture, block, bounds, layer.look)
      },
    }
  return null
}

function vectorsOf(
  layer: Extract<PaintedLayer, { kind: 'vector' }>,
  picture: Picture,
  { layer: lasting, data }: Kept,
): Painting | null {
  const terms = { layer: lasting, picture, style: layer.style, hidden: new Set(layer.hidden) }
  if (data.kind === 'vector') return objectsOf(layer.theme, data.block, terms)
  const kind = layer.theme && kindOf(layer.theme)
  return (data.kind === 'counts' && kind?.paintCounts?.(layer.theme!, data.points, terms)) || null
}

function objectsOf(theme: ObjectTheme | undefined, block: ViewBlock, terms: PaintingTerms): Painting {
  if (!theme) return new VectorPainting(terms, block)
  const kind = kindOf(theme)
  const whole = withFields(block, fieldsOf(theme))
  // A kind that paints by itself comes first; otherwise its looks, if it has any, go beside the
  // style.
  return kind.paint?.(theme, whole, terms) ?? new VectorPainting(terms, block, kind.looks?.(theme, whole))
}

/** A field that has gone, or hasn't come yet, has no values. */
function withFields(block: ViewBlock, fields: readonly string[]): ViewBlock {
  const missing = fields.filter((field) => !block.values[field])
  if (missing.length === 0) return block
  // NaN stands for no value, and the missing fields share this one array, so writing to one would
  // change them all.
  const numbers = new Float64Array(block.ids.length).fill(Number.NaN)
  const values = Object.fromEntries(missing.map((field) => [field, { numbers }]))
  return { ...block, values: { ...block.values, ...values } }
}

function clip(context: Context, { camera, look }: Picture): void {
  if (!look.clip) return
  const { left, bottom, right, top } = look.clip
  context.beginPath()
  for (const corner of [
    [left, bottom],
    [right, bottom],
    [right, top],
    [left, top],
  ]) {
    // Each corner is projected by itself because a turned map makes the box a slanted one; the
    // first lineTo on an empty path only sets the start.
    const { x, y } = toScreen(camera, corner)
    context.lineTo(x, y)
  }
  // No save goes before it, so the clip holds for everything drawn on this context afterwards.
  context.clip()
}
