import type { LineStyle } from '../document/style'
import { type Context, drawPaths, type FixedInk, inkOf, perMillimetre } from './paths'
import type { LineStroke, LineSymbol } from './types'

/** Positions in layout units: x and y in turn, from `start` up to `end`, counted in positions. */
export interface Trail {
  points: ArrayLike<number>
  start: number
  end: number
  /** Length of the line that was cut off before its start, so that patterns stay in step. */
  before?: number
}

const plain: LineStroke[] = [{}]

/** How far from its positions a line is still seen, in layout units: wide ones, with what stands along them. */
export const lineReach = 50

export const isPatterned = (symbol: LineSymbol | undefined): boolean =>
  Boolean(symbol?.marks?.length || symbol?.strokes.some((stroke) => stroke.dash))

/** Draws one line, or the border of a region, with its pattern. */
export function drawLine(
  context: Context,
  symbol: LineSymbol | undefined,
  style: LineStyle,
  trails: readonly Trail[],
  fixed?: FixedInk,
): void {
  if (!style.color || style.width <= 0) return
  const width = style.width * perMillimetre
  const alpha = context.globalAlpha
  context.globalAlpha = alpha * style.opacity
  context.lineJoin = 'round'
  for (const stroke of symbol?.strokes ?? plain)
    drawStroke(context, stroke, inkOf(stroke.ink, style.color, fixed), width, trails)
  for (const mark of symbol?.marks ?? [])
    for (const trail of trails)
      along(trail, mark.every * width, (mark.start ?? mark.every / 2) * width, (x, y, turn) => {
        context.save()
        context.translate(x, y)
        context.rotate(turn)
        context.scale(width, width)
        drawPaths(context, mark.paths, style.color!, fixed)
        context.restore()
      })
  context.globalAlpha = alpha
}

function drawStroke(
  context: Context,
  stroke: LineStroke,
  color: string,
  width: number,
  trails: readonly Trail[],
): void {
  context.strokeStyle = color
  context.lineWidth = width * (stroke.width ?? 1)
  context.lineCap = stroke.cap ?? (stroke.dash ? 'butt' : 'round')
  const shifted = stroke.offset
    ? trails.map((trail) => ({ ...beside(trail, stroke.offset! * width), before: trail.before }))
    : trails
  if (stroke.dash) {
    context.setLineDash(stroke.dash.map((part) => part * width))
    for (const trail of shifted) {
      context.lineDashOffset = trail.before ?? 0
      context.beginPath()
      trace(context, trail)
      context.stroke()
    }
    context.setLineDash([])
    return
  }
  // Each by itself: sorting out one path of many lines takes longer.
  for (const trail of shifted) {
    context.beginPath()
    trace(context, trail)
    context.stroke()
  }
}

export function trace(context: Context, { points, start, end }: Trail): void {
  if (end <= start) return
  context.moveTo(points[2 * start], points[2 * start + 1])
  for (let n = start + 1; n < end; n++) context.lineTo(points[2 * n], points[2 * n + 1])
}

/** The line moved to its left, corners mitred up to twice the distance. */
function beside({ points, start, end }: Trail, distance: number): Trail {
  const moved: number[] = []
  for (let n = start; n < end; n++) {
    const after = n < end - 1 ? direction(points, n) : direction(points, n - 1)
    const before = n > start ? direction(points, n - 1) : after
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
  { points, start, end, before = 0 }: Trail,
  step: number,
  first: number,
  each: (x: number, y: number, turn: number) => void,
): void {
  let next = before > first ? step - ((before - first) % step) : first - before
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

/**
 * The pieces of a line within `reach` of a picture. Without this a pattern would be drawn along all of a line that
 * runs far beyond the screen, dash by dash.
 */
export function nearby(trail: Trail, width: number, height: number, reach: number): Trail[] {
  const { points, start, end } = trail
  const pieces: Trail[] = []
  let piece: number[] = []
  let walked = trail.before ?? 0
  let before = walked
  const close = () => {
    if (piece.length > 2) pieces.push({ points: piece, start: 0, end: piece.length / 2, before })
    piece = []
  }
  for (let n = start; n < end - 1; n++) {
    const x = points[2 * n]
    const y = points[2 * n + 1]
    const dx = points[2 * n + 2] - x
    const dy = points[2 * n + 3] - y
    const length = Math.hypot(dx, dy)
    const [from, to] = within(x, y, dx, dy, -reach, -reach, width + reach, height + reach)
    if (from < to) {
      if (!piece.length || from > 0) {
        close()
        piece.push(x + dx * from, y + dy * from)
        before = walked + length * from
      }
      piece.push(x + dx * to, y + dy * to)
      if (to < 1) close()
    } else close()
    walked += length
  }
  close()
  return pieces
}

/**
 * The same line as a picture shows it, without positions that make no difference there: on a way beyond one of its edges,
 * or within the same pixel as the one before. It stays one line, so that it covers itself as before.
 */
export function spared(trail: Trail, width: number, height: number, reach: number): Trail {
  const { points, start, end, before } = trail
  const kept: number[] = []
  /** The edges beyond which all lies since the last position but one that was kept. */
  let beyond = 0
  let last = 0
  for (let n = start; n < end; n++) {
    const [x, y] = [points[2 * n], points[2 * n + 1]]
    const place = (x < -reach ? 1 : x > width + reach ? 2 : 0) | (y < -reach ? 4 : y > height + reach ? 8 : 0)
    const size = kept.length
    if (size > 2 && beyond & place) {
      kept[size - 2] = x
      kept[size - 1] = y
      beyond &= place
    } else if (
      n === end - 1 ||
      !size ||
      place !== last ||
      Math.abs(x - kept[size - 2]) >= 0.5 ||
      Math.abs(y - kept[size - 1]) >= 0.5
    ) {
      kept.push(x, y)
      beyond = last & place
    } else continue
    last = place
  }
  return { points: kept, start: 0, end: kept.length / 2, before }
}

/** Which share of a segment lies within a rectangle. */
function within(
  x: number,
  y: number,
  dx: number,
  dy: number,
  left: number,
  top: number,
  right: number,
  bottom: number,
): [from: number, to: number] {
  let from = 0
  let to = 1
  for (const [step, room] of [
    [-dx, x - left],
    [dx, right - x],
    [-dy, y - top],
    [dy, bottom - y],
  ]) {
    if (step === 0 && room < 0) return [1, 0]
    if (step < 0) from = Math.max(from, room / step)
    if (step > 0) to = Math.min(to, room / step)
  }
  return [from, to]
}
