import type { ViewBlock } from '../data/types'
import type { ObjectStyle } from '../document/style'
import { perMillimetre } from '../symbols/paths'
import type { Painting, PaintingTerms } from '../view/paint/picture'
import { project, VectorPainting } from '../view/paint/VectorPainting'
import { anchors } from './anchors'
import { grown } from './growth'
import { symbolsAt } from './symbolsAt'
import type { GraduatedSymbolTheme } from './types'

/** Millimetres: what is greater covers the whole screen anyway. */
const greatest = 150
/** Where symbols cover each other, both are seen. */
const opacity = 0.85
/** Sizes nearer to each other than this share one drawing: nobody sees the difference. */
const apart = Math.log(1.03)

/** A symbol on each object, the greatest below. One without a value, or with one below zero, has none. */
export function paintGraduatedSymbols(
  { field, base, growth, size, symbol, color }: GraduatedSymbolTheme,
  block: ViewBlock,
  terms: PaintingTerms,
): Painting {
  const { numbers } = block.values[field]
  const sizes = Float64Array.from(numbers, (value) => size * grown(value, base, growth) || 0)
  const seen = Array.from(sizes.keys()).filter((i) => sizes[i] > 0 && !terms.hidden.has(block.ids[i]))
  seen.sort((a, b) => sizes[b] - sizes[a] || a - b)
  const all = anchors(block)
  const places = Float64Array.from(seen.flatMap((i) => [all[2 * i], all[2 * i + 1]]))
  const looks = new Map<number, ObjectStyle>()
  const lookOf = (millimetres: number) => {
    const step = Math.round(Math.log(Math.min(greatest, millimetres)) / apart)
    const look = looks.get(step) ?? { marker: { size: Math.exp(step * apart), symbol, color, opacity } }
    looks.set(step, look)
    return look
  }
  const painting = new VectorPainting(
    { ...terms, hidden: new Set() },
    symbolsAt(places),
    seen.map((i) => lookOf(sizes[i])),
  )
  return {
    placeTexts(_, room) {
      // Half a word beside a symbol is worse than none.
      const points = project(terms.picture.camera, places)
      for (const [n, i] of seen.entries()) {
        const [x, y, reach] = [points[2 * n], points[2 * n + 1], (sizes[i] * perMillimetre) / 2]
        room.cover([x - reach, y - reach, x + reach, y + reach])
      }
    },
    draw: (context) => painting.draw(context),
    hitsAt: (point, reach) =>
      painting.hitsAt(point, reach).map((hit) => ({ ...hit, id: block.ids[seen[hit.id]] })),
  }
}
