/** From the least to the greatest of them. */
export function spreadOf(numbers: Float64Array): number {
  let [least, greatest] = [Infinity, -Infinity]
  for (const number of numbers) {
    if (number < least) least = number
    if (number > greatest) greatest = number
  }
  return greatest - least
}
