import { perMillimetre } from '../../symbols/paths'
import { findSymbol } from '../../symbols/symbolSet'
import { type Inks, parse, type Rgb } from './tone'

/** Regions that can hardly be told apart, in layout units. */
export interface Grain {
  /** Of one of them. */
  width: number
  /** Share of the ground that they cover, and of that around. */
  covered: number
  around: number
  /** The ground that they lie on. */
  across: number
  up: number
}

export interface Tint {
  /** What is coloured, with the borders that go beyond the ground. */
  across: number
  up: number
  /** Red, green and blue from the lowest byte on. */
  color: number
  /** 0 to 255. */
  alpha: number
  /** Neighbours together make no pixel more opaque than this. */
  most: number
  /** 0: neighbours lie beside each other, 1: by chance also on each other. */
  overlap: number
}

/**
 * One colour for regions that can hardly be told apart, with the shares that their fill and their borders take. Undefined for
 * patterns, which need a real brush.
 */
export function grainInk(
  { fill, border }: Inks,
  { pixel, turned }: { pixel: number; turned: number },
): ((grain: Grain) => Tint) | undefined {
  if (findSymbol('fill', fill.symbol) || fill.gradient || findSymbol('line', border.symbol)) return undefined
  const mixed = mixer(parse(fill.color ?? '#000000'), parse(border.color ?? '#000000'))
  const filled = fill.color ? fill.opacity : 0
  // A line thinner than a pixel is drawn as wide as one, and as much lighter.
  const edge = border.color && border.width > 0 ? Math.max(pixel, border.width * perMillimetre) : 0
  const lined = edge && border.opacity * Math.min(1, (border.width * perMillimetre) / edge)
  return ({ width, covered, around, across, up }) => {
    const count = (covered * across * up) / width ** 2
    const isAlone = count < 1.01
    // Where regions touch each other, their borders fall on each other, too.
    const apart = 1 - around ** 4
    const beyond = edge * apart
    const whole = width ** 2 + 2 * width * beyond + (Math.PI / 4) * beyond ** 2
    // Neighbours draw their common border twice, and soft edges of both add up to a third more.
    const hole = Math.max(0, width - (edge * (4 - apart)) / 3) ** 2
    const crowded = (around * whole) / width ** 2
    const reach = (length: number) =>
      isAlone ? length : Math.min(length, (length * (count - 1)) / count + width)
    const [wide, high] = [reach(across) + beyond, reach(up) + beyond]
    const ground = wide * high
    const bordered = (count * lined * (whole - hole)) / ground
    const borders = isAlone ? bordered : together(bordered, (2 + 2 * lined) / Math.max(apart, 0.01))
    const open = (count * (hole + (width ** 2 - hole) * (1 - lined))) / ground
    const inside = filled * Math.min(open, 1 - borders)
    const total = Math.min(1, borders + inside)
    // On a turned map squares side by side would leave gaps between them.
    const widened = 1 + (turned - 1) * (1 - apart)
    const share = total && borders / total
    // Found by comparison with pictures of all regions: thin lines lie on each other more often, and the closer the more so.
    const overlap = (1 - 0.75 * lined ** 2) * Math.min(1, (1.35 * crowded) / (1 + crowded))
    return {
      across: wide * widened,
      up: high * widened,
      color: mixed(share),
      alpha: 255 * total,
      most: 255 * (total + (1 - total) * apart),
      overlap: share * apart * overlap,
    }
  }
}

/** The share of the ground that borders take which partly lie on each other; the more evenly they lie, the less they do. */
const together = (drawn: number, evenness: number) => drawn / (1 + drawn ** evenness) ** (1 / evenness)

/** So much of the second colour with the rest of the first. */
function mixer(first: Rgb, second: Rgb): (share: number) => number {
  const steps = Int32Array.from({ length: 256 }, (_, step) => {
    const [red, green, blue] = first.map((part, n) => Math.round(part + ((second[n] - part) * step) / 255))
    return (blue << 16) | (green << 8) | red
  })
  return (share) => steps[Math.round(255 * share)]
}
