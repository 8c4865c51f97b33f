import type { TextStyle } from '../document/style'
import type { Position } from '../geometry/types'
import type { MapSession } from '../session'
import { cornerOf, measureText } from '../symbols/drawText'
import type { Touch } from '../view/types'

/** So many layout units beside its box a text is still touched. */
const margin = 4

let canvas: OffscreenCanvasRenderingContext2D | null = null

/** Whether a finger is on the words that stand at a position of the map. */
export function isOnText(
  { document, view }: MapSession,
  words: string,
  style: TextStyle,
  position: Position,
  { screen }: Touch,
): boolean {
  if (!document || !view) return false
  canvas ??= new OffscreenCanvas(1, 1).getContext('2d')
  const { width, height } = measureText(canvas!, words, style)
  const [left, top] = cornerOf({ width, height }, style)
  const anchor = view.toScreen(position)
  const turned = document.settings.fixedTextAngle ? 0 : view.angle()
  const turn = ((style.angle - turned) * Math.PI) / 180
  const [dx, dy] = [screen.x - anchor.x, screen.y - anchor.y]
  const across = dx * Math.cos(turn) - dy * Math.sin(turn) - left
  const down = dx * Math.sin(turn) + dy * Math.cos(turn) - top
  return across > -margin && across < width + margin && down > -margin && down < height + margin
}
