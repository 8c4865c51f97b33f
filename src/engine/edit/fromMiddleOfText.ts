import type { TextStyle } from '../document/style'
import type { Position } from '../geometry/types'
import type { MapSession } from '../session'
import { cornerOf, measureText } from '../symbols/drawText'
import type { Touch } from '../view/types'

/** So many layout units beside its box a text is still touched. */
const margin = 4

let canvas: OffscreenCanvasRenderingContext2D | null = null

/**
 * How far, in layout units, a finger on the words that stand at a position of the map is from their middle; Infinity
 * beside them.
 */
export function fromMiddleOfText(
  { document, view }: MapSession,
  words: string,
  style: TextStyle,
  position: Position,
  { screen }: Touch,
): number {
  if (!document || !view) return Infinity
  canvas ??= new OffscreenCanvas(1, 1).getContext('2d')
  const { width, height } = measureText(canvas!, words, style)
  const [left, top] = cornerOf({ width, height }, style)
  const anchor = view.toScreen(position)
  const turned = document.settings.fixedTextAngle ? 0 : view.angle()
  const turn = ((style.angle - turned) * Math.PI) / 180
  const [dx, dy] = [screen.x - anchor.x, screen.y - anchor.y]
  const across = Math.abs(dx * Math.cos(turn) - dy * Math.sin(turn) - left - width / 2)
  const down = Math.abs(dx * Math.sin(turn) + dy * Math.cos(turn) - top - height / 2)
  return across < width / 2 + margin && down < height / 2 + margin ? Math.hypot(across, down) : Infinity
}
