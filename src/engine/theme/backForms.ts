import type { Context } from '../symbols/paths'
import type { BackShape } from './types'

interface Form {
  /** How much wider and higher it is than the words that it holds. */
  reach: readonly [across: number, up: number]
  /** Where the middle of the words lies in it, as a share of its height below its own middle. */
  low: number
  trace(context: Context, width: number, height: number): void
}

const corners =
  (...places: [x: number, y: number][]) =>
  (context: Context, width: number, height: number) => {
    for (const [x, y] of places) context.lineTo((x * width) / 2, (y * height) / 2)
    context.closePath()
  }

/** Each around its own middle, and just large enough for the words. */
export const backForms: Record<Exclude<BackShape, 'none'>, Form> = {
  rect: { reach: [1, 1], low: 0, trace: corners([-1, -1], [1, -1], [1, 1], [-1, 1]) },
  roundRect: {
    reach: [1, 1],
    low: 0,
    trace: (context, width, height) =>
      context.roundRect(-width / 2, -height / 2, width, height, height * 0.3),
  },
  ellipse: {
    reach: [Math.SQRT2, Math.SQRT2],
    low: 0,
    trace: (context, width, height) => context.ellipse(0, 0, width / 2, height / 2, 0, 0, 2 * Math.PI),
  },
  diamond: { reach: [1.5, 3], low: 0, trace: corners([0, -1], [1, 0], [0, 1], [-1, 0]) },
  triangle: { reach: [5 / 3, 2.5], low: 0.3, trace: corners([0, -1], [1, 1], [-1, 1]) },
}
