/** What the numbers of a picture or grid mean, as its file says. */
import type { CellValues } from '../types'

export interface BandNotes {
  type: string
  colorInterpretation: string
  noDataValue?: unknown
  mask?: object
  scale?: number
  offset?: number
}

/** Many grids hold whole numbers, of which the file says what they stand for. */
interface Scaling {
  scale: number
  offset: number
}

/** A band that people see. */
export interface SeenBand {
  number: number
  /** There is none when the band itself says which cells are empty, if any. */
  mask?: object | undefined
  /** The number that stands for no value; NaN: every cell has one. */
  empty: number
  scaling?: Scaling | undefined
}

/** Kinds of cells that need more digits than 32 bits have. */
const long = ['Int32', 'UInt32', 'Int64', 'UInt64', 'Float64']
const byDefault = { scale: 1, offset: 0 }

/** A scale of nothing would leave nothing. */
export const scalingOf = ({ scale, offset = 0 }: BandNotes): Scaling => ({ scale: scale || 1, offset })

/** `scalings` are those of the file itself: what turns its picture may forget them. */
export function bandsIn(
  notes: BandNotes[],
  scalings: Scaling[],
  isClassified: boolean,
): { seen: SeenBand[]; isPicture: boolean; isLong: boolean } {
  const shown = [...notes.entries()].filter(([, { colorInterpretation }]) => colorInterpretation !== 'Alpha')
  // Colours are for eyes, whatever else they may stand for.
  const isColoured =
    shown.map(([, { colorInterpretation }]) => colorInterpretation).join() === 'Red,Green,Blue'
  const scalingAt = (band: number) => {
    const { scale, offset } = scalings[band] ?? byDefault
    return isClassified || isColoured || (scale === 1 && offset === 0) ? undefined : { scale, offset }
  }
  const isScaled = shown.some(([band]) => scalingAt(band))
  const isPicture =
    !isClassified && !isScaled && notes.every(({ type }) => type === 'Byte') && [1, 3].includes(shown.length)
  const isLong = notes.some(({ type }, band) => long.includes(type) || needsDigits(scalingAt(band)))
  const seen = shown.map(([band, { mask, noDataValue = Number.NaN }]): SeenBand => {
    const empty = Number(noDataValue)
    return { number: band + 1, mask, empty: isLong ? empty : Math.fround(empty), scaling: scalingAt(band) }
  })
  return { seen, isPicture, isLong }
}

/** Whether steps are too small beside the values for 32 bits to tell them apart. */
const needsDigits = ({ scale, offset } = byDefault) => Math.abs(offset) > Math.abs(scale) * 2 ** 22

/**
 * Makes values out of the numbers of a file, in place. What stands for none becomes NaN; in a picture only where all of its
 * colours do.
 */
export function toValues(cells: CellValues[], bands: SeenBand[], isPicture: boolean): void {
  clearEmpty(cells, bands, isPicture)
  for (const [band, { scaling }] of bands.entries()) {
    const values = cells[band]!
    if (scaling)
      for (let i = 0; i < values.length; i++) values[i] = values[i]! * scaling.scale + scaling.offset
  }
}

function clearEmpty(cells: CellValues[], bands: SeenBand[], isPicture: boolean): void {
  if (bands.every(({ empty }) => Number.isNaN(empty))) return
  const isEmpty = (band: number, i: number) => cells[band]![i] === bands[band]!.empty
  const groups = isPicture ? [[...bands.keys()]] : [...bands.keys()].map((band) => [band])
  for (const group of groups)
    for (let i = 0; i < cells[0]!.length; i++)
      if (group.every((band) => isEmpty(band, i))) for (const band of group) cells[band]![i] = Number.NaN
}
