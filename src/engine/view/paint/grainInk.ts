import { perMillimetre } from '../../symbols/paths'
import { findSymbol } from '../../symbols/symbolSet'
import { type Inks, parse } from './tone'

/** What regions too small to be told apart are drawn with: colours from the lowest byte on, shares that they cover, pixels. */
export interface GrainInk {
  filled: number
  lined: number
  edge: number
  /** From the fill to the border in 255 steps. */
  colors: Int32Array
}

/** Undefined for patterns, which need a real brush. */
export function grainInk({ fill, border }: Inks, ratio: number): GrainInk | undefined {
  if (findSymbol('fill', fill.symbol) || fill.gradient || findSymbol('line', border.symbol)) return undefined
  const width = border.color ? border.width * perMillimetre * ratio : 0
  const [inner, outer] = [parse(fill.color ?? '#000000'), parse(border.color ?? '#000000')]
  return {
    filled: fill.color ? fill.opacity : 0,
    // A line thinner than a pixel is drawn as wide as one, and as much lighter.
    lined: border.opacity * Math.min(1, width),
    edge: width && Math.max(1, width),
    colors: Int32Array.from({ length: 256 }, (_, step) => {
      const [red, green, blue] = inner.map((part, n) => Math.round(part + ((outer[n] - part) * step) / 255))
      return (blue << 16) | (green << 8) | red
    }),
  }
}

/** One colour for regions and their borders. */
export interface Tint {
  color: number
  /** 0 to 255. */
  alpha: number
  /** How far it reaches, in pixels. */
  across: number
  up: number
}

/** Regions that lie side by side on a piece of ground, in pixels; its neighbours are thought to be alike. */
interface Grains {
  width: number
  number: number
  across: number
  up: number
}

/** As much of each pixel is covered as by drawing them one by one, wherever each lies. A single one lies in the middle. */
export function tintOf(
  { filled, lined, edge, colors }: GrainInk,
  { width, number, across, up }: Grains,
): Tint {
  const outer = withBorder(width, edge)
  const inner = Math.max(0, width - edge)
  const fill = filled * width ** 2
  const border = lined * (outer ** 2 - inner ** 2)
  const both = filled * lined * (common(width, outer) ** 2 - common(width, inner) ** 2)
  // Soft edges take more ground than there is to a region.
  const taken = Math.max(outer, width ** 2 / common(width, width)) ** 2
  const ground = across * up
  const own = number === 1 ? taken : Math.max(0, Math.sqrt(ground / number) - width) ** 2 + taken
  const overlap = (number * own) / ground
  /** Where regions reach into each other, ink falls on ink. */
  const covered = (ink: number) =>
    overlap < 1 ? (overlap * ink) / own : 1 - (1 - Math.min(0.999, ink / own)) ** overlap
  const lines = covered(border)
  const fills = covered(fill) * (1 - lines)
  const reach = (room: number) => (number === 1 ? 0 : Math.max(0, room - width)) + Math.sqrt(taken)
  const ink = fill + border - both
  const alpha = number === 1 ? ink / taken : 1 - (1 - covered(ink)) ** (ground / reach(across) / reach(up))
  return {
    color: colors[Math.round((255 * lines) / (lines + fills || 1))],
    alpha: 255 * Math.min(1, alpha),
    across: reach(across),
    up: reach(up),
  }
}

/** Width of a square that takes as much ground as one of this width with the round corners of its border. */
export const withBorder = (width: number, edge: number) =>
  Math.sqrt(width ** 2 + 2 * width * edge + (Math.PI / 4) * edge ** 2)

/** How much two stretches around one middle have in common, pixel by pixel, wherever that lies among the pixels. */
function common(one: number, other: number): number {
  const sum = (length: number) => (length < 1 ? length ** 2 / 2 - length ** 3 / 6 : length / 2 - 1 / 6)
  return 2 * (sum((one + other) / 2) - sum(Math.abs(one - other) / 2))
}
