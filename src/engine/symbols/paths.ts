import type { Ink, SymbolPath } from './types'

/** The 2D context of a page's canvas or of a worker's. */
export type Context = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D

/** Layout units of one millimetre. */
export const perMillimetre = 96 / 25.4

const shapes = new WeakMap<SymbolPath, Path2D>()

/** Draws a symbol's paths in the units of the drawing; the context is already moved, turned and scaled. */
export function drawPaths(
  context: Context,
  paths: readonly SymbolPath[],
  color: string,
  fixed?: FixedInk,
): void {
  for (const path of paths) {
    let shape = shapes.get(path)
    if (!shape) {
      shape = new Path2D(path.d)
      shapes.set(path, shape)
    }
    if (path.fill) {
      context.fillStyle = inkOf(path.fill, color, fixed)
      context.fill(shape, 'evenodd')
    }
    if (path.stroke) {
      context.strokeStyle = inkOf(path.stroke, color, fixed)
      context.lineWidth = path.width ?? 1
      context.stroke(shape)
    }
  }
}

/** What a symbol's own colours look like on a map that changes all colours. */
export type FixedInk = (color: string) => string

export function inkOf(ink: Ink | undefined, color: string, fixed?: FixedInk): string {
  if (!ink || ink === 'color') return color
  return fixed ? fixed(ink) : ink
}
