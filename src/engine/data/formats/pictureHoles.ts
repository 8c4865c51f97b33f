/** Some formats can only say by a value which cells of a picture nobody should see. */
import type { Library, Source } from './Library'

interface Holes {
  value: number
  /** Some cells that are seen have this value, too. */
  isTaken: boolean
}

/** A value that no cell has in any colour. Undefined for a picture without holes. Its last band says what is seen. */
export function valueOfHoles(library: Library, picture: Source): Holes | undefined {
  const { bands } = library.describe(picture, 'GDALInfo', ['-hist']) as {
    bands: { histogram: { buckets: number[] } }[]
  }
  const colours = bands.map(({ histogram }) => histogram.buckets)
  const seen = colours.pop()!
  if (seen[0] === 0) return undefined
  const unused = seen.findIndex((_, value) => colours.every((counts) => counts[value] === 0))
  return { value: Math.max(0, unused), isTaken: unused < 0 }
}

/** Puts them into the library's own description of a picture. Where black is taken, it becomes the next grey. */
export function withHoles(description: string, { value, isTaken }: Holes): string {
  const lighter = isTaken ? '<LUT>0:1,1:1,255:255</LUT>' : ''
  return description
    .replace(/<VRTRasterBand[^>]*>/g, `$&<NoDataValue>${value}</NoDataValue>`)
    .replace(/<SimpleSource>/g, `<ComplexSource>${lighter}<UseMaskBand>true</UseMaskBand>`)
    .replace(/<\/SimpleSource>/g, '</ComplexSource>')
}
