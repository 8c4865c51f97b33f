import { perMillimetre } from '../../symbols/paths'
import { findSymbol } from '../../symbols/symbolSet'
import { type Inks, parse } from './tone'

/**
 * One colour for regions that can hardly be told apart: their fill, and over it the share of the ground that borders take.
 * It depends on the width of the regions in layout units. Undefined for patterns, which need a real brush.
 */
export function grainInk({ fill, border }: Inks): ((width: number) => number) | undefined {
  if (findSymbol('fill', fill.symbol) || fill.gradient || findSymbol('line', border.symbol)) return undefined
  const inner = parse(fill.color ?? '#000000')
  const outer = parse(border.color ?? '#000000')
  const filled = fill.color ? fill.opacity : 0
  // Neighbours draw their common border twice, and soft edges of both add up to a third more.
  const edge = (border.width * perMillimetre * 4) / 3
  return (width) => {
    const covered = border.color ? border.opacity * (1 - Math.max(0, 1 - edge / width) ** 2) : 0
    const alpha = covered + filled * (1 - covered)
    const share = alpha && covered / alpha
    const [red, green, blue] = outer.map((part, n) => Math.round(part * share + inner[n] * (1 - share)))
    return (Math.round(255 * alpha) << 24) | (blue << 16) | (green << 8) | red
  }
}
