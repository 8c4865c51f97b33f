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

/** Makes values out of the numbers of a file, in place. What stands for none becomes NaN. */
export function toValues(cells: CellValues[], bands: SeenBand[]): void {
  for (const [band, { empty, scaling }] of bands.entries()) {
    const values = cells[band]!
    if (!Number.isNaN(empty))
      for (let i = 0; i < values.length; i++) if (values[i] === empty) values[i] = Number.NaN
    if (scaling)
      for (let i = 0; i < values.length; i++) values[i] = values[i]! * scaling.scale + scaling.offset
  }
}

/** How much is seen of each cell of a picture: nothing where all of its colours stand for none. */
export function withoutEmpty(
  colours: Uint8Array[],
  bands: SeenBand[],
  opacity?: Uint8Array,
): Uint8Array | undefined {
  if (bands.some(({ empty }) => Number.isNaN(empty))) return opacity
  return Uint8Array.from(colours[0]!, (_, i) =>
    bands.every(({ empty }, band) => colours[band]![i] === empty) ? 0 : (opacity?.[i] ?? 255),
  )
}
