import type { FillStyle } from '../document/style'
import type { Context } from './paths'

/** Left, top, right and bottom of what is filled, in layout units. */
type Box = readonly [left: number, top: number, right: number, bottom: number]

/** Steps of a gradient in squares, which canvases don't know: more than eyes tell apart. */
const steps = 64

/** What a region is filled with when its colours run into each other. Null when there is no colour to begin with. */
export function gradientFill(
  context: Context,
  { gradient, color, back }: FillStyle,
  [left, top, right, bottom]: Box,
): CanvasGradient | CanvasPattern | null {
  if (!color) return null
  const [x, y] = [(left + right) / 2, (top + bottom) / 2]
  const run = (ramp: CanvasGradient) => {
    ramp.addColorStop(0, color)
    ramp.addColorStop(1, back ?? '#FFFFFF')
    return ramp
  }
  if (gradient === 'linear') return run(context.createLinearGradient(left, 0, right, 0))
  const reach = Math.hypot(right - left, bottom - top) / 2
  if (gradient === 'radial') return run(context.createRadialGradient(x, y, 0, x, y, reach))

  const tile = new OffscreenCanvas(2 * steps, 2 * steps)
  const drawing = tile.getContext('2d')!
  const outwards = (dx: number, dy: number) =>
    run(drawing.createLinearGradient(steps, steps, steps + dx * steps, steps + dy * steps))
  for (const side of [-1, 1]) {
    drawing.fillStyle = outwards(0, side)
    drawing.fillRect(0, side < 0 ? 0 : steps, 2 * steps, steps)
  }
  // Triangles to the left and right lie over these, and meet them where both have the same colour.
  for (const side of [-1, 1]) {
    drawing.fillStyle = outwards(side, 0)
    drawing.beginPath()
    drawing.moveTo(steps, steps)
    drawing.lineTo(steps + side * steps, 0)
    drawing.lineTo(steps + side * steps, 2 * steps)
    drawing.fill()
  }
  const pattern = context.createPattern(tile, 'repeat')
  const [across, down] = [(right - left) / (2 * steps), (bottom - top) / (2 * steps)]
  pattern?.setTransform(new DOMMatrix([across || 1, 0, 0, down || 1, left, top]))
  return pattern
}
