/*
 * Turns a block of cells into an image and lays it over its bounds. A grid with a theme gets its
 * colours from the theme; other blocks are stretched to levels, then changed by contrast and
 * brightness. The map's tone comes last, on the finished colours.
 */
import type { RasterBlock } from '../../data/types'
import type { Bounds } from '../../geometry/types'
import type { Context } from '../../symbols/paths'
import { kindOf } from '../../theme/themeKinds'
import type { GridTheme } from '../../theme/types'
import { inClassColors } from './inClassColors'
import type { Picture, RasterLook } from './picture'
import { placeImage } from './placeImage'
import { stretched } from './stretch'
import { parse, type Tone, toneClasses, tonePixels } from './tone'

/** Draws a picture or grid where its bounds lie. */
export function paintRaster(
  context: Context,
  { camera, look }: Omit<Picture, 'layers'>,
  block: RasterBlock,
  bounds: Bounds,
  raster: RasterLook,
): void {
  // `ImageData` throws when a side is zero.
  if (!block.width || !block.height) return
  placeImage(context, camera, imageOf(block, raster, look.tone), bounds)
}

function themedImage(
  { width, height, bands, opacity }: RasterBlock,
  theme: GridTheme,
  tone: Tone,
): ImageData {
  const image = new ImageData(width, height)
  const cells = kindOf(theme).cells!(theme, bands[0]!)
  if (tone.mode) toneClasses(cells, tone.mode)
  // Writes four bytes at once, so the packed colours must already be toned here.
  new Uint32Array(image.data.buffer).set(cells)
  for (const [cell, part] of opacity?.entries() ?? []) image.data[4 * cell + 3] *= part / 255
  return image
}

/** Cells become colours: one or two bands grey, the first three of more red, green and blue. */
function imageOf(cells: RasterBlock, look: RasterLook, tone: Tone): ImageData {
  if (look.theme) return themedImage(cells, look.theme, tone)
  // Display mode 1 shows the values themselves in grey, even where classes have colours.
  const block = look.displayMode === 1 ? cells : inClassColors(cells)
  const { width, height, bands, opacity } = block
  const image = new ImageData(width, height)
  const pixels = image.data
  const grey = look.displayMode === 1 || bands.length < 3
  const channels = grey ? [0, 0, 0] : [0, 1, 2]
  const levels = stretched(
    block,
    grey ? [0] : channels,
    look.displayMode === 1 && !look.stretchType ? 2 : look.stretchType,
  )
  const empty = look.noData ? parse(look.noData) : null
  // Contrast 0 gives a factor of tan 45° = 1 and −100 gives 0; the cap at 99 keeps the tangent
  // from running off at 90°.
  const contrast = Math.tan(((Math.min(99, look.contrast) + 100) * Math.PI) / 400)
  const shift = 127.5 + look.brightness * 1.275
  for (let cell = 0; cell < width * height; cell++) {
    const at = 4 * cell
    // A skipped cell stays transparent, since new image data is all zeros.
    if (Number.isNaN(bands[0][cell])) {
      if (empty) pixels.set([...empty, 255], at)
      continue
    }
    for (let part = 0; part < 3; part++)
      pixels[at + part] = (levels[grey ? 0 : part][cell] - 127.5) * contrast + shift
    pixels[at + 3] = opacity ? opacity[cell] : 255
  }
  if (tone.mode) tonePixels(pixels, tone.mode)
  return image
}
