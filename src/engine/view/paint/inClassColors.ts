import type { RasterBlock } from '../../data/types'
import { parse } from './tone'

/** The cells of a classified grid as red, green and blue; any other picture as it is. Unknown classes are black. */
export function inClassColors(block: RasterBlock): RasterBlock {
  const { classes, bands } = block
  if (!classes) return block
  const unseen = [Number.NaN, Number.NaN, Number.NaN]
  const colors = new Map(classes.map(({ value, color }) => [value, color ? parse(color) : unseen]))
  const parts = [0, 1, 2].map((part) =>
    bands[0]!.map((value) => (Number.isNaN(value) ? value : (colors.get(value)?.[part] ?? 0))),
  )
  return { ...block, bands: parts, ranges: parts.map(() => [0, 255]) }
}
