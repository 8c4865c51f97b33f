import type { LineStyle } from '../document/style'
import { type Context, drawPaths, inkOf, perMillimetre } from './paths'
import type { LineStroke, LineSymbol } from './types'

/** Positions in layout units: x and y in turn, from `start` up to `end`, counted in positions. */
export interface Trail {
  points: ArrayLike<number>
  start: number
  end: number
}

const plain: LineStroke[] = [{}]

/** Draws one line, or the border of a region, with its pattern. */
export function drawLine(
  context: Context,
  symbol: LineSymbol | undefined,
  style: LineStyle,
  trails: readonly Trail[],
): void {
  if (!style.color || style.width <= 0) return
  const width = style.width * perMillimetre
  const alpha = context.globalAlpha
  context.globalAlpha = alpha * style.opacity
  context.lineJoin = 'round'
  for (const stroke of symbol?.strokes ?? plain) {
    context.strokeStyle = inkOf(stroke.ink, style.color)
    context.lineWidth = width * (stroke.width ?? 1)
    context.lineCap = stroke.cap ?? (stroke.dash ? 'butt' : 'round')
    if (stroke.dash) context.setLineDash(stroke.dash.map((part) => part * width))
    context.beginPath()
    for (const trail of trails) trace(context, stroke.offset ? beside(trail, stroke.offset * width) : trail)
    context.stroke()
    if (stroke.dash) context.setLineDash([])
  }
  for (const mark of symbol?.marks ?? [])
    for (const trail of trails)
      along(trail, mark.every * width, (mark.start ?? mark.every / 2) * width, (x, y, turn) => {
        context.save()
        context.translate(x, y)
        context.rotate(turn)
        context.scale(width, width)
        drawPaths(context, mark.paths, style.color!)
        context.restore()
      })
  context.globalAlpha = alpha
}

export function trace(context: Context | Path2D, { points, start, end }: Trail): void {
  if (end <= start) return
  context.moveTo(points[2 * start], points[2 * start + 1])
  for (let n = start + 1; n < end; n++) context.lineTo(points[2 * n], points[2 * n + 1])
}

/** The line moved to its left, corners mitred up to twice the distance. */
function beside({ points, start, end }: Trail, distance: number): Trail {
  const moved: number[] = []
  for (let n = start; n < end; n++) {
    const before = n > start ? direction(points, n - 1) : direction(points, n)
    const after = n < end - 1 ? direction(points, n) : before
    const x = before[1] + after[1]
    const y = -before[0] - after[0]
    const length = Math.hypot(x, y) || 1
    const reach = distance * Math.min(2, 2 / length)
    moved.push(points[2 * n] + (x / length) * reach, points[2 * n + 1] + (y / length) * reach)
  }
  return { points: moved, start: 0, end: end - start }
}

function direction(points: ArrayLike<number>, n: number): [number, number] {
  const x = points[2 * n + 2] - points[2 * n]
  const y = points[2 * n + 3] - points[2 * n + 1]
  const length = Math.hypot(x, y)
  return length ? [x / length, y / length] : [0, 0]
}

/** Calls back every `step` along the line with the place and its direction. */
function along(
  { points, start, end }: Trail,
  step: number,
  first: number,
  each: (x: number, y: number, turn: number) => void,
): void {
  let next = first
  for (let n = start; n < end - 1; n++) {
    const x = points[2 * n]
    const y = points[2 * n + 1]
    const dx = points[2 * n + 2] - x
    const dy = points[2 * n + 3] - y
    const length = Math.hypot(dx, dy)
    const turn = Math.atan2(dy, dx)
    for (; next <= length; next += step) each(x + (dx * next) / length, y + (dy * next) / length, turn)
    next -= length
  }
}
