import type { Style } from '../document/style'
import { drawLine } from './drawLine'
import { drawMarker } from './drawMarker'
import { drawText } from './drawText'
import { fillPattern } from './fillPattern'
import { gradientFill } from './gradientFill'
import { type Context, perMillimetre } from './paths'
import { findSymbol } from './symbolSet'
import type { FillSymbol, LineSymbol, MarkerSymbol } from './types'

export type SampleKind = 'marker' | 'line' | 'fill' | 'text'

export interface Room {
  width: number
  height: number
  /** Canvas pixels of one layout unit; the context is scaled by it. */
  ratio: number
}

/** Draws how an object of a style looks into a rectangle, as legends and pickers show it. */
export function drawSample(
  context: Context,
  kind: SampleKind,
  style: Style,
  room: Room,
  symbol = kind === 'text' ? undefined : findSymbol(kind, style[kind].symbol),
): void {
  const { width, height } = room
  if (kind === 'marker') sampleMarker(context, style, room, symbol as MarkerSymbol | undefined)
  else if (kind === 'fill') sampleFill(context, style, room, symbol as FillSymbol | undefined)
  else if (kind === 'line') {
    const line = symbol as LineSymbol | undefined
    const points = [2, height / 2, width - 2, height / 2]
    const before = cutBefore(line, style.line.width * perMillimetre, width - 4)
    drawLine(context, line, style.line, [{ points, start: 0, end: 2, before }])
  } else {
    const size = Math.min(style.text.size, (height * 0.7) / perMillimetre)
    drawText(context, 'Aa', { ...style.text, size, angle: 0 }, width / 2, height / 2, 0, 'middle')
  }
}

/** Where in its pattern a short line begins, so that the drawings along it lie in the middle and none is cut off. */
function cutBefore(symbol: LineSymbol | undefined, width: number, length: number): number {
  const mark = symbol?.marks?.[0]
  if (!mark) return 0
  const step = mark.every * width
  const count = Math.max(1, Math.floor(length / step))
  return (mark.start ?? mark.every / 2) * width - (length - (count - 1) * step) / 2
}

/** In the middle whatever its anchor is, and as large as it can be when it doesn't fit. */
function sampleMarker(context: Context, style: Style, { width, height }: Room, symbol?: MarkerSymbol): void {
  const size = Math.min(style.marker.size, (Math.min(width, height) * 0.9) / perMillimetre)
  const box = symbol?.box ?? 1
  const [left, top] = symbol?.anchor ?? [box / 2, box / 2]
  const scale = (size * perMillimetre) / box
  const x = width / 2 + (left - box / 2) * scale
  const y = height / 2 + (top - box / 2) * scale
  drawMarker(context, symbol, { ...style.marker, size }, x, y)
}

function sampleFill(
  context: Context,
  style: Style,
  { width, height, ratio }: Room,
  symbol?: FillSymbol,
): void {
  const edge = Math.min(style.line.width * perMillimetre, height / 4) / 2 + 0.5
  const pattern = style.fill.gradient
    ? gradientFill(context, style.fill, [edge, edge, width - edge, height - edge])
    : fillPattern(symbol, style.fill, ratio)
  if (pattern) {
    context.save()
    context.globalAlpha *= style.fill.opacity
    context.fillStyle = pattern
    context.fillRect(edge, edge, width - 2 * edge, height - 2 * edge)
    context.restore()
  }
  const [right, bottom] = [width - edge, height - edge]
  const points = [edge, edge, right, edge, right, bottom, edge, bottom, edge, edge]
  drawLine(context, findSymbol('line', style.line.symbol), style.line, [{ points, start: 0, end: 5 }])
}
