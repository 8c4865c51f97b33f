/** The nearest of some heights; half way between two it is the lower one, and less than half of the lowest is none. */
export function restingHeight(height: number, thresholds: readonly number[]): number {
  if (thresholds.length === 0) return height
  const steps = [0, ...[...thresholds].sort((a, b) => a - b)]
  const upper = steps.findIndex((step) => step >= height)
  if (upper < 0) return steps.at(-1)!
  const [below, above] = [steps[upper - 1] ?? 0, steps[upper]!]
  const isFirst = upper === 1
  const middle = (below + above) / 2
  return height > middle || (isFirst && height === middle) ? above : below
}
