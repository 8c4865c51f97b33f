/** The lowest and the highest number on each of three axes, as glTF wants to know them of positions. */
export function reach(positions: ArrayLike<number>): { min: number[]; max: number[] } {
  const min = [Infinity, Infinity, Infinity]
  const max = [-Infinity, -Infinity, -Infinity]
  for (let n = 0; n < positions.length; n++) {
    min[n % 3] = Math.min(min[n % 3], positions[n])
    max[n % 3] = Math.max(max[n % 3], positions[n])
  }
  return { min, max }
}
