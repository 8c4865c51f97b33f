import type { RasterBlock, ViewBlock } from '../../data/types'
import { paintVector } from './paintVector'
import type { PaintedBlock, Painter, Picture } from './picture'

/** Paints pictures on a canvas of its thread. */
export function canvasPainter(): Painter {
  const blocks = new Map<string, PaintedBlock>()
  return {
    async keep(name, block) {
      blocks.set(name, block)
    },
    async drop(name) {
      blocks.delete(name)
    },
    async paint(picture) {
      const canvas = new OffscreenCanvas(
        Math.round(picture.camera.width * picture.ratio),
        Math.round(picture.camera.height * picture.ratio),
      )
      paint(canvas, picture, blocks)
      return canvas.transferToImageBitmap()
    },
  }
}

function paint(canvas: OffscreenCanvas, picture: Picture, blocks: Map<string, PaintedBlock>): void {
  const context = canvas.getContext('2d')!
  context.scale(picture.ratio, picture.ratio)
  for (const layer of picture.layers) {
    const block = blocks.get(layer.block)
    if (!block || layer.opacity <= 0) continue
    context.globalAlpha = layer.opacity
    if (layer.kind === 'vector')
      paintVector(context, picture, block as ViewBlock, layer.style, new Set(layer.hidden))
    else paintRaster(context, picture, block as RasterBlock)
  }
}

function paintRaster(_context: unknown, _picture: Picture, _block: RasterBlock): void {}
