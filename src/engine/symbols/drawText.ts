import { TextAlignment } from '../codes/TextAlignment'
import type { TextStyle } from '../document/style'
import { type Context, perMillimetre } from './paths'

/** Where the position of a text lies on its box; `own`: where its style says. */
export type TextAnchor = 'own' | 'middle' | 'above'

export interface TextBox {
  lines: string[]
  width: number
  height: number
  lineHeight: number
}

export function fontOf({ italic, bold, size, font }: TextStyle): string {
  const family = font && font !== 'sans-serif' ? `"${font.replace(/["\\]/g, '')}", sans-serif` : 'sans-serif'
  return `${italic ? 'italic ' : ''}${bold ? 'bold ' : ''}${(size * perMillimetre).toFixed(2)}px ${family}`
}

/** The room that a text takes, in layout units. */
export function measureText(context: Context, words: string, style: TextStyle): TextBox {
  context.font = fontOf(style)
  const lines = words.split(/\r?\n/)
  const lineHeight = style.size * perMillimetre * 1.2
  const width = Math.max(...lines.map((line) => context.measureText(line).width))
  return { lines, width, height: lineHeight * lines.length, lineHeight }
}

/** The box's upper left corner, seen from the text's position. */
export function cornerOf(
  { width, height }: Pick<TextBox, 'width' | 'height'>,
  style: TextStyle,
  anchor: TextAnchor = 'own',
): [x: number, y: number] {
  const [across, down] = anchorOf(style, anchor)
  return [-width * across, -height * down]
}

/** Parts of the box, from its upper left corner. */
function anchorOf({ alignment = TextAlignment.TOPLEFT }: TextStyle, anchor: TextAnchor): [number, number] {
  if (anchor !== 'own') return [0.5, anchor === 'middle' ? 0.5 : 1]
  return [(alignment % 3) / 2, Math.floor(alignment / 3) / 2]
}

/** Draws a text at a point in layout units; `turn` is added to its own angle, in radians clockwise. */
export function drawText(
  context: Context,
  words: string,
  style: TextStyle,
  x: number,
  y: number,
  turn = 0,
  anchor: TextAnchor = 'own',
): void {
  if (!style.color || !words) return
  const box = measureText(context, words, style)
  const [left, top] = cornerOf(box, style, anchor)
  const [side] = anchorOf(style, anchor)
  const indent = (line: string) => (box.width - context.measureText(line).width) * side
  const size = style.size * perMillimetre
  context.save()
  context.translate(x, y)
  context.rotate(turn - (style.angle * Math.PI) / 180)
  context.translate(left, top)
  context.textBaseline = 'alphabetic'
  context.lineJoin = 'round'
  // A dark halo as broad as a light one would swallow the letters.
  const [halo, breadth] = isDark(style.color)
    ? ['rgba(255, 255, 255, 0.9)', Math.max(2.5, size * 0.22)]
    : ['rgba(24, 28, 32, 0.8)', Math.max(1.5, size * 0.13)]
  const write = (color: string, away: number) => {
    context.fillStyle = color
    box.lines.forEach((line, row) => {
      context.fillText(line, indent(line) + away, row * box.lineHeight + size * 0.95 + away)
    })
  }
  if (style.outline) {
    context.strokeStyle = halo
    context.lineWidth = breadth
    box.lines.forEach((line, row) => {
      context.strokeText(line, indent(line), row * box.lineHeight + size * 0.95)
    })
  }
  if (style.shadow) write('rgba(0, 0, 0, 0.35)', Math.max(1, size * 0.08))
  write(style.color, 0)
  const rule = Math.max(1, size * 0.07)
  for (const [wanted, height] of [
    [style.underline, 1.06],
    [style.strikeout, 0.65],
  ] as const)
    if (wanted)
      box.lines.forEach((line, row) => {
        const width = context.measureText(line).width
        context.fillRect(indent(line), row * box.lineHeight + size * height, width, rule)
      })
  context.restore()
}

function isDark(color: string): boolean {
  const number = Number.parseInt(color.slice(1, 7), 16)
  return 299 * ((number >> 16) & 255) + 587 * ((number >> 8) & 255) + 114 * (number & 255) < 140_000
}
