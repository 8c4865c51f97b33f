import type { ViewBlock } from '../data/types'
import type { Context } from '../symbols/paths'
import type { Painting, PaintingTerms } from '../view/paint/picture'
import { type Box, Room } from '../view/paint/Room'
import { parse, toned } from '../view/paint/tone'
import { project } from '../view/paint/VectorPainting'
import { anchors } from './anchors'
import { colorsOf } from './colorSchemes'
import { type GraphPart, graphParts } from './graphParts'
import { hasShares, measured } from './greatestOf'
import { grown } from './growth'
import type { GraphForm, GraphTheme } from './types'

/** Layout units of the greatest graph for each step of its size. */
const step = 12
/** What a graph stands on. */
const ground = '#5B6770'
/** Layout units of the least one that says anything. */
const least = 5

/** A small graph on each object. Where they lie too close for all, the greatest are seen. */
export function paintGraphs(theme: GraphTheme, block: ViewBlock, terms: PaintingTerms): Painting {
  const { camera, look } = terms.picture
  const { form, fields, scheme } = theme
  return {
    draw(context) {
      const colors = colorsOf(scheme, fields.length).map((color) => toned(color, 'fill', look.tone)!)
      const points = project(camera, anchors(block))
      const room = look.overlap ? null : new Room(camera)
      for (const { at, shares, whole } of graphsOf(theme, block, terms.hidden)) {
        const [x, y] = [points[2 * at], points[2 * at + 1]]
        const size = theme.size * step
        if (room && !room.take(boxOf(form, x, y, size, whole, fields.length))) continue
        context.save()
        context.translate(x, y)
        drawGraph(context, graphParts[form](shares, size, whole), colors)
        context.restore()
      }
    },
  }
}

interface Graph {
  /** Place in the block. */
  at: number
  /** Parts of a whole as they are, else how each reaches beside the greatest. */
  shares: number[]
  whole: number
}

/** The greatest first; objects without any value have none. */
function graphsOf(theme: GraphTheme, block: ViewBlock, hidden: ReadonlySet<number>): Graph[] {
  const { form, fields, greatest, growth } = theme
  const columns = fields.map((field) => block.values[field].numbers)
  const graphs: Graph[] = []
  for (let at = 0; at < block.ids.length; at++) {
    const values = columns.map((numbers) => numbers[at] || 0)
    const amount = measured(form, values)
    if (!amount || hidden.has(block.ids[at])) continue
    const shares = hasShares(form) ? values : values.map((value) => grown(value, greatest, growth))
    graphs.push({
      at,
      shares,
      whole: Math.max(grown(amount, greatest, growth), least / (theme.size * step)),
    })
  }
  return graphs.sort((a, b) => b.whole - a.whole)
}

/** Room for a graph. Neighbours may cover each other's rim, or a crowded map would lose too many. */
function boxOf(form: GraphForm, x: number, y: number, size: number, whole: number, count: number): Box {
  const isRound = /pie|rose|ring/.test(form)
  const reach = 0.4 * whole * size
  if (isRound) return [x - reach, y - reach, x + reach, y + reach]
  const width = /stack/.test(form) ? size / 4 : Math.min(size, (count * size) / 4)
  return [x - 0.4 * width, y - whole * size, x + 0.4 * width, y]
}

export function drawGraph(context: Context, parts: readonly GraphPart[], colors: readonly string[]): void {
  context.lineJoin = 'round'
  context.lineCap = 'round'
  // A pale rim keeps it apart from any ground.
  context.strokeStyle = 'rgba(255, 255, 255, 0.85)'
  context.beginPath()
  for (const part of parts) trace(context, part)
  context.lineWidth = parts[0]?.isLine ? 4.5 : 2
  context.stroke()
  for (const part of parts) {
    const color = lit(colors[part.field] ?? ground, part.light)
    context.beginPath()
    trace(context, part)
    if (part.isLine) {
      context.strokeStyle = color
      context.lineWidth = part.field < 0 ? 1 : 2
      context.stroke()
    } else {
      context.fillStyle = color
      context.fill()
    }
  }
}

function lit(color: string, light = 1): string {
  return light === 1 ? color : `rgb(${parse(color).map((part) => Math.min(255, part * light))})`
}

function trace(context: Context, { points, isLine }: GraphPart): void {
  context.moveTo(points[0], points[1])
  for (let n = 2; n < points.length; n += 2) context.lineTo(points[n], points[n + 1])
  if (!isLine) context.closePath()
}
