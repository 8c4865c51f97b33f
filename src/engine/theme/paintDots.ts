import type { ViewBlock } from '../data/types'
import type { Painting, PaintingTerms } from '../view/paint/picture'
import { VectorPainting } from '../view/paint/VectorPainting'
import { scatterDots } from './scatterDots'
import { symbolsAt } from './symbolsAt'
import type { DotDensityTheme } from './types'

/** Many more can't be told apart on any screen, and would hold up everything else. */
const mostDots = 500_000

/** Dots scattered over regions: the more of them, the higher the value. */
export function paintDots(theme: DotDensityTheme, block: ViewBlock, terms: PaintingTerms): Painting {
  const { size, symbol, color } = theme
  const places = scatterDots(block, block.boxes!, dotCounts(theme, block, terms.hidden))
  const style = { ...terms.style, marker: { symbol, size, color, angle: 0, opacity: 1 } }
  return new VectorPainting({ ...terms, style, hidden: new Set() }, symbolsAt(places))
}

/**
 * What is left of a value after the last whole dot gives one more to as many regions as is right for all together: the
 * same ones every time.
 */
export function dotCounts(
  { field, value }: DotDensityTheme,
  { ids, shapes, values }: ViewBlock,
  hidden: ReadonlySet<number>,
): Uint32Array {
  const { numbers } = values[field]
  const dots = Float64Array.from(ids, (id, i) =>
    shapes[i] === 2 && !hidden.has(id) ? Math.max(0, numbers[i] / value || 0) : 0,
  )
  const all = dots.reduce((sum, count) => sum + count, 0)
  const share = Math.min(1, mostDots / all)
  return Uint32Array.from(dots, (count, i) =>
    Math.floor(count * share + (Math.imul(ids[i], 0x9e3779b1) >>> 0) / 2 ** 32),
  )
}
