import type { MarkerStyle } from '../document/style'
import { type Context, drawPaths, type FixedInk, perMillimetre } from './paths'
import type { MarkerSymbol } from './types'

/** A plain disc, for symbols that no library holds. */
const disc: MarkerSymbol = {
  id: 0,
  name: '',
  box: 10,
  paths: [{ d: 'M5 1a4 4 0 1 1 0 8a4 4 0 1 1 0-8z', fill: 'color' }],
}

/** Draws a marker at a point in layout units. `turn` is added to its own angle, in radians clockwise. */
export function drawMarker(
  context: Context,
  symbol: MarkerSymbol = disc,
  style: MarkerStyle,
  x: number,
  y: number,
  turn = 0,
  fixed?: FixedInk,
): void {
  if (!style.color) return
  const scale = (style.size * perMillimetre) / symbol.box
  const [left, top] = symbol.anchor ?? [symbol.box / 2, symbol.box / 2]
  context.save()
  context.translate(x, y)
  context.rotate(turn - (style.angle * Math.PI) / 180)
  context.scale(scale, scale)
  context.translate(-left, -top)
  context.lineJoin = 'round'
  context.lineCap = 'round'
  context.globalAlpha *= style.opacity
  drawPaths(context, symbol.paths, style.color, fixed)
  context.restore()
}

/** Where the middle of a marker lies beside its position, and how far its rim is from there, in layout units. */
export function markerSpot(
  symbol: MarkerSymbol = disc,
  style: Pick<MarkerStyle, 'size' | 'angle'>,
  turn = 0,
): { x: number; y: number; radius: number } {
  const radius = (style.size * perMillimetre) / 2
  const [left, top] = (symbol.anchor ?? [symbol.box / 2, symbol.box / 2]).map(
    (edge) => radius * (1 - (2 * edge) / symbol.box),
  )
  const angle = turn - (style.angle * Math.PI) / 180
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  return { x: left * cos - top * sin, y: left * sin + top * cos, radius }
}

/** How far a marker reaches from its position in any direction, in layout units. */
export function markerReach(symbol: MarkerSymbol = disc, style: MarkerStyle): number {
  const [left, top] = symbol.anchor ?? [symbol.box / 2, symbol.box / 2]
  const far = Math.hypot(Math.max(left, symbol.box - left), Math.max(top, symbol.box - top))
  return (far * style.size * perMillimetre) / symbol.box
}
