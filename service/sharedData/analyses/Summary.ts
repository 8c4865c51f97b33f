/** What is known of values without keeping them. Variance and deviation are those of all the values, not of a sample. */
export class Summary {
  count = 0
  sum = 0
  max = -Infinity
  min = Infinity
  #average = 0
  #squares = 0

  add(value: number): void {
    this.count++
    this.sum += value
    this.max = Math.max(this.max, value)
    this.min = Math.min(this.min, value)
    // Squares of differences stay exact where squares of large values would not.
    const before = value - this.#average
    this.#average += before / this.count
    this.#squares += before * (value - this.#average)
  }

  get average(): number {
    return this.sum / this.count
  }
  get variance(): number {
    return this.#squares / this.count
  }
  get stdDeviation(): number {
    return Math.sqrt(this.variance)
  }
}
