import type { RasterBlock } from '../../data/types'
import { parse } from './tone'

const rgbLength = '#RRGGBB'.length

/** The cells of a classified grid as red, green and blue; any other picture as it is. Unknown classes are black. */
export function inClassColors(block: RasterBlock): RasterBlock {
  const { classes, bands } = block
  if (!classes) return block
  const unseen = [Number.NaN, Number.NaN, Number.NaN]
  const colors = new Map(classes.map(({ value, color }) => [value, color ? parse(color) : unseen]))
  const parts = [0, 1, 2].map((part) =>
    bands[0]!.map((value) => (Number.isNaN(value) ? value : (colors.get(value)?.[part] ?? 0))),
  )
  const shown = { ...block, bands: parts, ranges: parts.map((): [number, number] => [0, 255]) }
  const sheer = classes.filter(({ color }) => color && color.length > rgbLength)
  if (sheer.length === 0) return shown
  const opacities = new Map(
    sheer.map(({ value, color }) => [value, Number.parseInt(color!.slice(rgbLength), 16)]),
  )
  return { ...shown, opacity: Uint8Array.from(bands[0]!, (value) => opacities.get(value) ?? 255) }
}
