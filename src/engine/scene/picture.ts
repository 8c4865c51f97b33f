import type { RasterBlock } from '../data/types'
import { inClassColors } from '../view/paint/inClassColors'

/** The colours of a picture or of classes as they are; any other band alone is grey, between its least and greatest value. */
export function picture(cells: RasterBlock): ImageData {
  const { width, height, bands, opacity, ranges } = inClassColors(cells)
  const image = new ImageData(width, height)
  const isColored = bands.length >= 3
  const [least, greatest] = isColored ? [0, 255] : (ranges[0] ?? [0, 255])
  const share = 255 / (greatest - least || 1)
  for (let cell = 0; cell < width * height; cell++) {
    if (Number.isNaN(bands[0]![cell])) continue
    for (let band = 0; band < 3; band++)
      image.data[cell * 4 + band] = (bands[isColored ? band : 0]![cell]! - least) * share
    image.data[cell * 4 + 3] = opacity ? opacity[cell]! : 255
  }
  return image
}
