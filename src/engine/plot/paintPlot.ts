import type { Line } from '../geometry/types'
import { type Context, perMillimetre } from '../symbols/paths'
import type { Drawn } from './types'

export interface PlotInk {
  color: string
  /** Millimetres, of lines. */
  width: number
  opacity: number
  /** Millimetres, of a line around faces in their own colour. */
  edge?: number
  /** Around everything, to keep it apart from any ground. */
  rim?: { color: string; width: number }
}

export const usualRim = { color: '#FFFFFF', width: 0.28 }
/** A soft face is made a little lighter first: on dark ground its tint could not be told otherwise. */
const soft = { ground: 0.3, tint: 0.28 }

/** Paints a symbol whose places are layout units, but with up as up: shapes know the left side of their way. */
export function paintPlot(context: Context, drawn: Drawn, ink: PlotInk): void {
  const { color, width, opacity, edge = 0, rim = usualRim } = ink
  const lines = pathOf(drawn.line)
  const solid = pathOf(drawn.solid)
  context.save()
  context.lineJoin = 'round'
  context.lineCap = 'round'
  context.globalAlpha *= opacity
  const alpha = context.globalAlpha
  // One within another is darker.
  for (const face of drawn.soft ?? [])
    for (const [ground, share] of [
      [rim.color, soft.ground],
      [color, soft.tint],
    ] as const) {
      context.globalAlpha = alpha * share
      context.fillStyle = ground
      context.fill(pathOf([face]), 'nonzero')
    }
  context.globalAlpha = alpha
  if (rim.width > 0) {
    context.strokeStyle = rim.color
    context.lineWidth = (width + 2 * rim.width) * perMillimetre
    context.stroke(lines)
    context.lineWidth = (edge + 2 * rim.width) * perMillimetre
    context.stroke(solid)
  }
  context.strokeStyle = color
  context.lineWidth = width * perMillimetre
  context.stroke(lines)
  if (edge > 0) {
    context.lineWidth = edge * perMillimetre
    context.stroke(solid)
  }
  // Narrow bends lie over themselves: even-odd would leave holes there.
  context.fillStyle = color
  context.fill(solid, 'nonzero')
  context.lineCap = 'butt'
  for (const { face, edges } of drawn.over ?? []) {
    const sides = pathOf(edges)
    for (const [ink, thick] of [
      [rim.color, rim.width > 0 ? edge + 2 * rim.width : 0],
      [color, edge],
    ] as const) {
      context.strokeStyle = ink
      context.lineWidth = thick * perMillimetre
      if (thick > 0) context.stroke(sides)
    }
    context.fill(pathOf([face]), 'nonzero')
  }
  context.restore()
}

function pathOf(lines: readonly Line[] = []): Path2D {
  const path = new Path2D()
  for (const [[left, bottom], ...others] of lines) {
    path.moveTo(left, -bottom)
    for (const [x, y] of others) path.lineTo(x, -y)
  }
  return path
}
