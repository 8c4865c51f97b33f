/**
 * Leaves out positions that a line passes on its way straight on, none of them by more than `most`. They stand in `at` from
 * `first` up to `end`, x and y in turn, and those that stay move together. Answers where they end now.
 */
export function keepBends(at: Float64Array, first: number, end: number, most: number): number {
  if (end - first <= 4 || !(most > 0)) return end
  let kept = first + 2
  let fromX = at[first]!
  let fromY = at[first + 1]!
  // The way may go on between these two directions; there are none while all has been within reach.
  let leftX = 0
  let leftY = 0
  let rightX = 0
  let rightY = 0
  let farthest = 0
  for (let n = kept; n < end; n += 2) {
    const x = at[n]!
    const y = at[n + 1]!
    let dx = x - fromX
    let dy = y - fromY
    let away = Math.sqrt(dx * dx + dy * dy)
    const isAhead = rightX * dy >= rightY * dx && dx * leftY >= dy * leftX
    if (!isAhead || away < farthest - most) {
      fromX = at[n - 2]!
      fromY = at[n - 1]!
      at[kept++] = fromX
      at[kept++] = fromY
      dx = x - fromX
      dy = y - fromY
      away = Math.sqrt(dx * dx + dy * dy)
      leftX = leftY = rightX = rightY = farthest = 0
    }
    if (away > farthest) farthest = away
    if (away <= most) continue
    const ahead = Math.sqrt(away * away - most * most)
    const x1 = dx * ahead - dy * most
    const y1 = dy * ahead + dx * most
    const x2 = dx * ahead + dy * most
    const y2 = dy * ahead - dx * most
    const isFirst = leftX === 0 && leftY === 0
    if (isFirst || x1 * leftY > y1 * leftX) {
      leftX = x1
      leftY = y1
    }
    if (isFirst || rightX * y2 > rightY * x2) {
      rightX = x2
      rightY = y2
    }
  }
  at[kept++] = at[end - 2]!
  at[kept++] = at[end - 1]!
  return kept
}
