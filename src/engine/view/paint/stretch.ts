import type { CellValues, RasterBlock } from '../../data/types'

const bins = 1024

/** Each wanted band as levels from 0 to 255, spread the way that a stretch type says. */
export function stretched({ bands, ranges }: RasterBlock, wanted: number[], type: number): CellValues[] {
  const reference = type === 4 ? countsOf(bands[wanted[0]], ranges[wanted[0]]) : null
  return wanted.map((band) => {
    const cells = bands[band]
    const [least, greatest] = ranges[band]
    // Values that fit a screen as they are need no stretching; others would be white or black throughout.
    if (type === 0 && least >= 0 && greatest <= 255) return cells
    const table = tableOf(type, cells, ranges[band], reference)
    const step = (bins - 1) / (greatest - least || 1)
    return cells.map((value) => table[Math.max(0, Math.min(bins - 1, Math.round((value - least) * step)))])
  })
}

/** The level of each of `bins` steps between the least and the greatest value. */
function tableOf(
  type: number,
  cells: CellValues,
  range: [number, number],
  reference: Float64Array | null,
): Float32Array {
  const levels = new Float32Array(bins)
  if (type === 0 || type === 2) return levels.map((_, bin) => (bin * 255) / (bins - 1))
  const shares = countsOf(cells, range)
  if (type === 1) {
    const mean = shares.reduce((sum, share, bin) => sum + (share - (shares[bin - 1] ?? 0)) * bin, 0)
    const spread = Math.sqrt(
      shares.reduce((sum, share, bin) => sum + (share - (shares[bin - 1] ?? 0)) * (bin - mean) ** 2, 0),
    )
    return levels.map((_, bin) =>
      Math.max(0, Math.min(255, 127.5 + ((bin - mean) * 127.5) / (2 * spread || 1))),
    )
  }
  if (type === 3) return levels.map((_, bin) => shares[bin] * 255)
  if (type === 5)
    return levels.map((_, bin) => Math.max(0, Math.min(255, 127.5 + 42.5 * normal(shares[bin]))))
  return levels.map((_, bin) => {
    const match = reference!.findIndex((share) => share >= shares[bin])
    return ((match < 0 ? bins - 1 : match) * 255) / (bins - 1)
  })
}

/** For each step the share of all cells that are not above it. */
function countsOf(cells: CellValues, [least, greatest]: [number, number]): Float64Array {
  const shares = new Float64Array(bins)
  const step = (bins - 1) / (greatest - least || 1)
  let count = 0
  for (const value of cells)
    if (!Number.isNaN(value)) {
      shares[Math.max(0, Math.min(bins - 1, Math.round((value - least) * step)))]++
      count++
    }
  let sum = 0
  return shares.map((each) => {
    sum += each
    return sum / (count || 1)
  })
}

/** Standard deviations from the mean below which this share of a normal distribution lies. */
function normal(share: number): number {
  const part = Math.max(1e-6, Math.min(1 - 1e-6, share))
  const t = Math.sqrt(-2 * Math.log(Math.min(part, 1 - part)))
  const away =
    t -
    (2.515517 + 0.802853 * t + 0.010328 * t * t) / (1 + 1.432788 * t + 0.189269 * t * t + 0.001308 * t ** 3)
  return part < 0.5 ? -away : away
}
