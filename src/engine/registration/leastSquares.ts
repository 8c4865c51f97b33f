/**
 * The factors with which the columns of `rows` come nearest to `values`, or null when a column says nothing that those
 * before it don't. Columns are of the order of 1; `least` is how much of one must be its own.
 */
export function leastSquares(
  rows: readonly (readonly number[])[],
  values: readonly number[],
  least: number,
): number[] | null {
  const columns = rows[0].map((_, place) => rows.map((row) => row[place]))
  const rest = [...values]
  const upper: number[][] = []
  const projected: number[] = []
  for (const [place, column] of columns.entries()) {
    const length = Math.hypot(...column)
    if (!(length > least * Math.sqrt(rows.length))) return null
    for (let n = 0; n < column.length; n++) column[n] /= length
    const shares = columns.slice(place + 1).map((other) => takeOut(column, other))
    upper.push([length, ...shares])
    projected.push(takeOut(column, rest))
  }
  const factors: number[] = []
  for (let place = columns.length - 1; place >= 0; place--) {
    const [length, ...shares] = upper[place]
    const known = shares.reduce((sum, share, n) => sum + share * factors[n], 0)
    factors.unshift((projected[place] - known) / length)
  }
  return factors
}

/** Takes what lies along a direction of length 1 out of a column, and answers how much it was. */
function takeOut(direction: readonly number[], column: number[]): number {
  const share = direction.reduce((sum, value, n) => sum + value * column[n], 0)
  for (let n = 0; n < column.length; n++) column[n] -= share * direction[n]
  return share
}
