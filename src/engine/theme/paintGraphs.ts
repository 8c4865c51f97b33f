import type { ViewBlock } from '../data/types'
import type { Context } from '../symbols/paths'
import type { Hit, Painting, PaintingTerms } from '../view/paint/picture'
import { type Box, Room } from '../view/paint/Room'
import { parse, toned } from '../view/paint/tone'
import { project } from '../view/paint/VectorPainting'
import type { ScreenPoint } from '../view/types'
import { anchors } from './anchors'
import { colorsOf } from './colorSchemes'
import { type GraphPart, graphParts } from './graphParts'
import { hasShares, measured } from './greatestOf'
import { grown } from './growth'
import type { GraphTheme } from './types'

/** Layout units of the greatest graph for each step of its size. */
const step = 6
const rim = 'rgba(255, 255, 255, 0.85)'
/** What a graph stands on. */
const ground = '#5B6770'
/** Layout units of the least one that says anything. */
const least = 5

/** A small graph on each object. Where they lie too close for all, the greatest are seen. */
export function paintGraphs(theme: GraphTheme, block: ViewBlock, terms: PaintingTerms): Painting {
  const { camera, look } = terms.picture
  const { form, fields, scheme } = theme
  const size = theme.size * step
  let graphs = graphsOf(theme, block, terms)
  return {
    placeTexts(_, room) {
      const own = new Room(camera)
      // Neighbours may cover each other's rim, or a crowded map would lose too many.
      graphs = graphs.filter((graph) => own.take(boxOf(graph, theme, 0.8)))
      // Half a word beside a graph is worse than none.
      for (const graph of graphs) room.cover(boxOf(graph, theme, 1))
    },
    draw(context) {
      const colors = colorsOf(scheme, fields.length).map((color) => toned(color, 'fill', look.tone)!)
      for (const { x, y, shares, whole } of graphs) {
        context.save()
        context.translate(x, y)
        drawGraph(context, graphParts[form](shares, size, whole), colors)
        context.restore()
      }
    },
    hitsAt: (point, reach) =>
      graphs.map((graph) => hitOn(graph, theme, point)).filter(({ beside }) => beside <= reach),
  }
}

interface Graph {
  id: number
  x: number
  y: number
  /** Parts of a whole as they are, else how each reaches beside the greatest. */
  shares: number[]
  whole: number
}

/** The greatest first; objects without any value have none. */
function graphsOf(theme: GraphTheme, block: ViewBlock, { picture, hidden }: PaintingTerms): Graph[] {
  const { form, fields, greatest, growth } = theme
  const columns = fields.map((field) => block.values[field].numbers)
  const points = project(picture.camera, anchors(block))
  const graphs: Graph[] = []
  for (let at = 0; at < block.ids.length; at++) {
    const values = columns.map((numbers) => numbers[at] || 0)
    const amount = measured(form, values)
    if (!amount || hidden.has(block.ids[at])) continue
    graphs.push({
      id: block.ids[at],
      x: points[2 * at],
      y: points[2 * at + 1],
      shares: hasShares(form) ? values : values.map((value) => grown(value, greatest, growth)),
      whole: Math.max(grown(amount, greatest, growth), least / (theme.size * step)),
    })
  }
  return graphs.sort((a, b) => b.whole - a.whole)
}

function hitOn(graph: Graph, theme: GraphTheme, { x, y }: ScreenPoint): Hit {
  const [left, top, right, bottom] = boxOf(graph, theme, 1)
  // What is below zero hangs down.
  const low = hasShares(theme.form) ? 0 : Math.max(0, ...graph.shares.map((share) => -share))
  const [width, height] = [
    right - left,
    isRound(theme) ? bottom - top : bottom - top + low * theme.size * step,
  ]
  const [across, down] = [Math.abs(x - left - width / 2), Math.abs(y - top - height / 2)]
  const fromMiddle = Math.hypot(across, down)
  const beside = isRound(theme)
    ? fromMiddle - width / 2
    : Math.hypot(Math.max(0, across - width / 2), Math.max(0, down - height / 2))
  return { id: graph.id, beside: Math.max(0, beside), fromMiddle }
}

const isRound = ({ form }: GraphTheme) => /pie|rose|ring/.test(form)

/** The room that a graph takes, or a part of it from the middle on. */
function boxOf({ x, y, whole }: Graph, theme: GraphTheme, part: number): Box {
  const { form, size, fields } = theme
  const [most, height] = [size * step, whole * size * step]
  const reach = (part * height) / 2
  if (isRound(theme)) return [x - reach, y - reach, x + reach, y + reach]
  const width = /stack/.test(form) ? most / 4 : Math.min(most, (fields.length * most) / 4)
  return [x - (part * width) / 2, y - height, x + (part * width) / 2, y]
}

function drawGraph(context: Context, parts: readonly GraphPart[], colors: readonly string[]): void {
  const lines = parts.filter(({ isLine }) => isLine)
  const bodies = parts.filter(({ isLine, isWhole }) => !isLine && !isWhole)
  const wholes = parts.filter(({ isWhole }) => isWhole)
  // A pale rim keeps it apart from any ground.
  stroke(context, lines, rim, 4)
  fill(context, (wholes.length > 0 ? wholes : bodies).map(widened), rim)
  stroke(
    context,
    lines.filter(({ field }) => field < 0),
    ground,
    1,
  )
  for (const line of lines) if (line.field >= 0) stroke(context, [line], colors[line.field], 2)
  for (const body of bodies) fill(context, [body.points], lit(colors[body.field], body.light))
}

function stroke(context: Context, lines: readonly GraphPart[], color: string, width: number): void {
  if (!lines.length) return
  context.beginPath()
  for (const { points } of lines) trace(context, points)
  context.strokeStyle = color
  context.lineWidth = width
  context.stroke()
}

function fill(context: Context, outlines: readonly number[][], color: string): void {
  context.beginPath()
  for (const points of outlines) {
    trace(context, points)
    context.closePath()
  }
  context.fillStyle = color
  context.fill()
}

function trace(context: Context, points: readonly number[]): void {
  context.moveTo(points[0], points[1])
  for (let n = 2; n < points.length; n += 2) context.lineTo(points[n], points[n + 1])
}

/** An outline a little farther out all around, in a fraction of the time that a broad stroke takes. */
function widened({ points }: GraphPart): number[] {
  const middle = [0, 0]
  for (let n = 0; n < points.length; n++) middle[n % 2] += (2 * points[n]) / points.length
  return points.map((value, n) => value + Math.sign(value - middle[n % 2]))
}

function lit(color: string, light = 1): string {
  return light === 1 ? color : `rgb(${parse(color).map((part) => Math.min(255, part * light))})`
}
