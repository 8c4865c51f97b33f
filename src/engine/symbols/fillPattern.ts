import type { FillStyle } from '../document/style'
import { drawPaths, perMillimetre } from './paths'
import type { FillSymbol } from './types'

/**
 * What a region is filled with: a colour, or a tile that repeats. `ratio` is the number of canvas pixels of one
 * layout unit; `context` must be scaled by it. Null when nothing is to be filled.
 */
export function fillPattern(
  symbol: FillSymbol | undefined,
  style: FillStyle,
  ratio: number,
): string | CanvasPattern | null {
  if (!symbol) return style.color
  const width = Math.max(1, Math.round(symbol.size[0] * perMillimetre * ratio))
  const height = Math.max(1, Math.round(symbol.size[1] * perMillimetre * ratio))
  const tile = new OffscreenCanvas(width, height)
  const context = tile.getContext('2d')!
  if (style.back) {
    context.fillStyle = style.back
    context.fillRect(0, 0, width, height)
  }
  context.scale(width / symbol.size[0], height / symbol.size[1])
  context.lineCap = 'square'
  if (style.color) drawPaths(context, symbol.paths, style.color)
  const pattern = context.createPattern(tile, 'repeat')
  pattern?.setTransform(new DOMMatrix([1 / ratio, 0, 0, 1 / ratio, 0, 0]))
  return pattern
}
