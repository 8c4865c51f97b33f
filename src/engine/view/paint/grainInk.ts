import { drawLine } from '../../symbols/drawLine'
import { fillPattern } from '../../symbols/fillPattern'
import { gradientFill } from '../../symbols/gradientFill'
import { type Context, type FixedInk, perMillimetre } from '../../symbols/paths'
import { findSymbol } from '../../symbols/symbolSet'
import { type Inks, parse, type Rgb } from './tone'

/** What regions too small to be told apart are drawn with: colours from the lowest byte on, shares that they cover, pixels. */
export interface GrainInk {
  filled: number
  lined: number
  edge: number
  /** From the fill to the border in 255 steps. */
  colors: Int32Array
}

export function grainInk(inks: Inks, ratio: number, fixed?: FixedInk): GrainInk {
  const fill = fillOf(inks.fill, ratio, fixed)
  const border = borderOf(inks.border, ratio, fixed)
  return {
    filled: fill.opacity,
    lined: border.opacity,
    edge: border.width,
    colors: Int32Array.from({ length: 256 }, (_, step) => {
      const mixed = fill.color.map((part, n) => Math.round(part + ((border.color[n] - part) * step) / 255))
      const [red, green, blue] = mixed
      return (blue << 16) | (green << 8) | red
    }),
  }
}

function fillOf(fill: Inks['fill'], ratio: number, fixed?: FixedInk): { color: Rgb; opacity: number } {
  const symbol = findSymbol('fill', fill.symbol)
  if (!symbol && !fill.gradient)
    return { color: parse(fill.color ?? '#000000'), opacity: fill.color ? fill.opacity : 0 }
  const { color, covered } = averageOf((context) => {
    const brush = fill.gradient
      ? gradientFill(context, fill, [0, 0, sample, sample])
      : fillPattern(symbol, fill, ratio, undefined, fixed)
    if (!brush) return
    context.fillStyle = brush
    context.fillRect(0, 0, sample, sample)
  })
  return { color, opacity: fill.opacity * covered }
}

/** `width` is in pixels. */
function borderOf(
  border: Inks['border'],
  ratio: number,
  fixed?: FixedInk,
): { color: Rgb; opacity: number; width: number } {
  const { opacity } = border
  const symbol = findSymbol('line', border.symbol)
  const width = border.color ? border.width * perMillimetre * ratio : 0
  if (!symbol || !width) return { color: parse(border.color ?? '#000000'), opacity, width }
  const trail = { points: [0, sample / 2, sample, sample / 2], start: 0, end: 2 }
  const { color, covered } = averageOf((context) =>
    drawLine(context, symbol, { ...border, opacity: 1 }, [trail], fixed),
  )
  return { color, opacity, width: covered * sample * ratio }
}

/** Wide enough for several tiles of a pattern, in layout units. */
const sample = 64

/** What a brush makes of a square on average: small regions show only pieces of its pattern. */
function averageOf(draw: (context: Context) => void): { color: Rgb; covered: number } {
  const context = new OffscreenCanvas(sample, sample).getContext('2d', { willReadFrequently: true })!
  draw(context)
  const { data } = context.getImageData(0, 0, sample, sample)
  const sums = [0, 0, 0, 0]
  for (let at = 0; at < data.length; at += 4) {
    for (let n = 0; n < 3; n++) sums[n] += data[at + n] * data[at + 3]
    sums[3] += data[at + 3]
  }
  const color = sums.slice(0, 3).map((sum) => sum / (sums[3] || 1)) as Rgb
  return { color, covered: sums[3] / 255 / sample ** 2 }
}

/** One colour for regions and their borders. */
export interface Tint {
  color: number
  /** 0 to 255. */
  alpha: number
  /** How far it reaches beyond the region, or beyond the ground of several, on both sides together, in pixels. */
  beyond: number
  /** How much of it falls on what others cover in the same pixel: 0 nothing, they lie side by side; 1 as much as by chance. */
  overlap: number
}

/** One region with its border. `width` is in pixels. */
export function regionTint(ink: GrainInk, width: number): Tint {
  const { border, both } = inkOf(ink, width)
  const outer = withBorder(width, ink.edge)
  return {
    color: ink.colors[Math.round((255 * border) / (both || 1))],
    alpha: (255 * both) / outer ** 2,
    beyond: outer - width,
    overlap: overlapOf(width, ink.edge),
  }
}

/** Where regions take this share of their ground, as parcels do, their borders are also those of their neighbours. */
const closed = 0.8

/** So many regions on so many pixels of ground cover as much as by drawing them one by one, wherever each lies. */
export function groundTint(ink: GrainInk, width: number, number: number, ground: number): Tint {
  const { fill, border, both, hole } = inkOf(ink, width)
  const outer = withBorder(width, ink.edge)
  // Soft edges take more ground than there is to a region.
  const taken = Math.max(outer, width ** 2 / common(width, width)) ** 2
  const own = Math.max(0, Math.sqrt(ground / number) - width) ** 2 + taken
  const overlap = (number * own) / ground
  /** Where regions reach into each other, ink falls on ink. */
  const covered = (part: number) =>
    overlap < 1 ? (overlap * part) / own : 1 - (1 - Math.min(0.999, part / own)) ** overlap
  // No border reaches what one of them leaves open, not even where regions leave no room.
  const open = Math.min(1, (number * hole) / ground)
  const lines = Math.min(covered(border), ink.lined * (1 - open))
  // Neighbours lie side by side: nothing shines through between those that leave no room.
  const fills = fill * Math.min(number / ground, 1 / width ** 2) * (1 - lines)
  const all = Math.min(1 - open * (1 - ink.filled), Math.max(covered(both), lines + fills))
  const isClosed = number * width ** 2 > closed * ground
  const beyond = isClosed ? 0 : outer - width
  return {
    color: ink.colors[Math.round((255 * lines) / (lines + fills || 1))],
    alpha: 255 * (1 - (1 - all) ** (ground / (Math.sqrt(ground) + beyond) ** 2)),
    beyond,
    overlap: beyond && 1,
  }
}

/** What a region's fill and its border cover, each by itself and both together, and the hole in the border, in pixels. */
function inkOf({ filled, lined, edge }: GrainInk, width: number) {
  const hole = Math.max(0, width - edge) ** 2
  const fill = filled * width ** 2
  const border = lined * (withBorder(width, edge) ** 2 - hole)
  return { fill, border, both: fill + border - filled * lined * (width ** 2 - hole), hole }
}

/** Regions lie side by side, only their borders fall on others. Fitted to pictures of houses in blocks and scattered ones. */
export const overlapOf = (width: number, edge: number) =>
  Math.max(0, Math.min(1, 3.2 - (4.7 * width) / withBorder(width, edge)))

/** Width of a square that takes as much ground as one of this width with the round corners of its border. */
export const withBorder = (width: number, edge: number) =>
  Math.sqrt(width ** 2 + 2 * width * edge + (Math.PI / 4) * edge ** 2)

/** How much two stretches around one middle have in common, pixel by pixel, wherever that lies among the pixels. */
function common(one: number, other: number): number {
  const sum = (length: number) => (length < 1 ? length ** 2 / 2 - length ** 3 / 6 : length / 2 - 1 / 6)
  return 2 * (sum((one + other) / 2) - sum(Math.abs(one - other) / 2))
}
