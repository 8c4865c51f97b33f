import type { FillStyle } from '../document/style'
import { drawPaths, type FixedInk, perMillimetre } from './paths'
import type { FillSymbol } from './types'

/**
 * What a region is filled with: a colour, or a tile that repeats. `ratio` is the number of canvas pixels of one
 * layout unit, `origin` a place that a corner of a tile lies on, so that a pattern stays with its ground. Null when
 * nothing is to be filled.
 */
export function fillPattern(
  symbol: FillSymbol | undefined,
  style: FillStyle,
  ratio: number,
  origin = { x: 0, y: 0 },
  fixed?: FixedInk,
): string | CanvasPattern | null {
  // Symbol 0 is the plain colour, which fills much faster than a tile.
  if (!symbol?.id) return style.color
  const width = Math.max(1, Math.round(symbol.size[0] * perMillimetre * ratio))
  const height = Math.max(1, Math.round(symbol.size[1] * perMillimetre * ratio))
  const tile = new OffscreenCanvas(width, height)
  const context = tile.getContext('2d')!
  if (style.back) {
    context.fillStyle = style.back
    context.fillRect(0, 0, width, height)
  }
  context.scale(width / symbol.size[0], height / symbol.size[1])
  if (style.color) drawPaths(context, symbol.paths, style.color, fixed)
  const pattern = context.createPattern(tile, 'repeat')
  const left = Math.round((origin.x * ratio) % width) / ratio
  const top = Math.round((origin.y * ratio) % height) / ratio
  pattern?.setTransform(new DOMMatrix([1 / ratio, 0, 0, 1 / ratio, left, top]))
  return pattern
}
