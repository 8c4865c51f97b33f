/** Some formats can only say by a value which cells of a picture nobody should see. */
import type { Library, Source } from './Library'

interface Holes {
  value: number
  /** Some cells that are seen have this value, too. */
  isTaken: boolean
}

/**
 * A value that no cell has in any colour. Undefined for a picture without holes. The last of its `bands` says what is seen;
 * `note` is the path of a file that may be written for the work.
 */
export function valueOfHoles(
  library: Library,
  picture: Source,
  bands: number,
  note: string,
): Holes | undefined {
  // Most pictures have none, and counting all colours takes its time.
  library.translate('GDALTranslate', [picture], note, ['-of', 'VRT', '-b', String(bands)])
  const mask = library.open(note, ['VRT'])
  const [seen] = countsIn(library, mask)
  library.close(mask)
  if (seen![0] === 0) return undefined
  const colours = countsIn(library, picture).slice(0, -1)
  const unused = seen!.findIndex((_, value) => colours.every((counts) => counts[value] === 0))
  return { value: Math.max(0, unused), isTaken: unused < 0 }
}

/** How many cells have each value, band by band. */
function countsIn(library: Library, picture: Source): number[][] {
  const about = library.describe(picture, 'GDALInfo', ['-hist']) as {
    bands: { histogram: { buckets: number[] } }[]
  }
  return about.bands.map(({ histogram }) => histogram.buckets)
}

/** Puts them into the library's own description of a picture. Where black is taken, it becomes the next grey. */
export function withHoles(description: string, { value, isTaken }: Holes): string {
  const lighter = isTaken ? '<LUT>0:1,1:1,255:255</LUT>' : ''
  return description
    .replace(/<VRTRasterBand[^>]*>/g, `$&<NoDataValue>${value}</NoDataValue>`)
    .replace(/<SimpleSource>/g, `<ComplexSource>${lighter}<UseMaskBand>true</UseMaskBand>`)
    .replace(/<\/SimpleSource>/g, '</ComplexSource>')
}
