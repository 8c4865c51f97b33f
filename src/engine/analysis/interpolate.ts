import { NearPoints } from './NearPoints'

export interface Samples {
  xs: Float64Array
  ys: Float64Array
  values: Float64Array
}

/** What a value tells of another at a distance: a variogram turned round, or the kernel of a spline. */
export interface Surface {
  /** By the square of the distance. */
  likeness(square: number): number
  /** Added where a point meets itself: nugget or smoothness. */
  own: number
  /** Trend within each neighbourhood: 0 a constant, 1 a plane, 2 a curved one; −1 none, around `mean`. */
  trend: -1 | 0 | 1 | 2
  mean?: number
}

export interface Search {
  /** The nearest so many points speak for a place. */
  most: number
  radius: number
  /** So many speak for it even from beyond the radius. */
  least: number
  /** All places within squares of this size share the points of their middle. */
  block?: number
}

const trendTerms = { [-1]: 0, 0: 1, 1: 3, 2: 6 }

/** Answers the value at a place, NaN where no point is near; `power` stands for weights by distance alone. */
export function interpolator(
  { xs, ys, values }: Samples,
  { most, radius, least, block }: Search,
  how: Surface | { power: number },
): (x: number, y: number) => number {
  const near = new NearPoints(xs, ys, most)
  const find = (x: number, y: number) => {
    const count = near.find(x, y, most, radius)
    return count < least ? near.find(x, y, least) : count
  }
  if (!('power' in how)) {
    const neighbourhood = new Neighbourhood({ xs, ys, values }, how, most)
    const middle = (place: number) => (block ? (Math.floor(place / block) + 0.5) * block : place)
    return (x, y) => {
      const count = find(middle(x), middle(y))
      return count ? neighbourhood.value(near.found, count, x, y) : Number.NaN
    }
  }
  const half = how.power / 2
  return (x, y) => {
    const count = find(x, y)
    let nearest = 0
    for (let n = 1; n < count; n++) if (near.far[n] < near.far[nearest]) nearest = n
    const least = near.far[nearest]
    if (count && least === 0) return values[near.found[nearest]]
    let [sum, weights] = [0, 0]
    for (let n = 0; n < count; n++) {
      // As a share of the nearest one: by themselves high powers of distances are no numbers any more.
      const weight = half === 1 ? least / near.far[n] : (least / near.far[n]) ** half
      sum += weight * values[near.found[n]]
      weights += weight
    }
    return sum / weights
  }
}

/**
 * The surface through a handful of points. Cells beside each other mostly have the same ones around: then nothing has
 * to be solved anew.
 */
class Neighbourhood {
  readonly #samples: Samples
  readonly #surface: Surface
  /** For each point the number of the neighbourhood that it last belonged to. */
  readonly #member: Uint32Array
  #number = 0
  #count = 0
  #points: Int32Array
  #factors: Float64Array
  #matrix: Float64Array
  /** Numbers near 1 keep the equations of a trend solvable. */
  #x = 0
  #y = 0
  #scale = 1

  constructor(samples: Samples, surface: Surface, most: number) {
    this.#samples = samples
    this.#surface = surface
    this.#member = new Uint32Array(samples.xs.length)
    this.#points = new Int32Array(most)
    this.#factors = new Float64Array(most + 6)
    this.#matrix = new Float64Array((most + 6) ** 2)
  }

  value(points: Int32Array, count: number, x: number, y: number): number {
    if (!this.#isSame(points, count)) this.#solve(points, count)
    const { xs, ys } = this.#samples
    const { likeness, trend, mean = 0 } = this.#surface
    let value = trend < 0 ? mean : 0
    for (let n = 0; n < count; n++) {
      const point = this.#points[n]
      value += this.#factors[n] * likeness((xs[point] - x) ** 2 + (ys[point] - y) ** 2)
    }
    const [u, v] = [(x - this.#x) / this.#scale, (y - this.#y) / this.#scale]
    for (let term = 0; term < trendTerms[trend]; term++)
      value += this.#factors[count + term] * trendAt(term, u, v)
    return value
  }

  #isSame(points: Int32Array, count: number): boolean {
    if (count !== this.#count) return false
    for (let n = 0; n < count; n++) if (this.#member[points[n]] !== this.#number) return false
    return true
  }

  #solve(points: Int32Array, count: number): void {
    const { xs, ys, values } = this.#samples
    const { likeness, own, trend, mean = 0 } = this.#surface
    const terms = count > trendTerms[trend] ? trendTerms[trend] : Math.min(1, trendTerms[trend])
    const size = count + trendTerms[trend]
    const [matrix, factors] = [this.#matrix, this.#factors]
    this.#number++
    this.#count = count
    this.#points.set(points.subarray(0, count))
    this.#x = xs[points[0]]
    this.#y = ys[points[0]]
    this.#scale = Math.hypot(xs[points[count - 1]] - this.#x, ys[points[count - 1]] - this.#y) || 1
    matrix.fill(0, 0, size * size)
    for (let i = 0; i < count; i++) {
      const [x, y] = [xs[points[i]], ys[points[i]]]
      this.#member[points[i]] = this.#number
      factors[i] = values[points[i]] - (trend < 0 ? mean : 0)
      const pair = (j: number, value: number) => {
        matrix[i * size + j] = value
        matrix[j * size + i] = value
      }
      for (let j = 0; j < i; j++) pair(j, likeness((xs[points[j]] - x) ** 2 + (ys[points[j]] - y) ** 2))
      pair(i, likeness(0) + own)
      const [u, v] = [(x - this.#x) / this.#scale, (y - this.#y) / this.#scale]
      for (let term = 0; term < terms; term++) pair(count + term, trendAt(term, u, v))
    }
    for (let term = 0; term < trendTerms[trend]; term++) {
      factors[count + term] = 0
      // Too few points for this part of the trend.
      if (term >= terms) matrix[(count + term) * (size + 1)] = 1
    }
    solve(matrix, factors, size)
  }
}

const trendAt = (term: number, u: number, v: number) =>
  term === 0 ? 1 : term === 1 ? u : term === 2 ? v : term === 3 ? u * u : term === 4 ? u * v : v * v

/** Solves linear equations in place: the right side becomes the answer. */
function solve(matrix: Float64Array, right: Float64Array, size: number): void {
  let largest = 0
  for (let n = 0; n < size * size; n++) largest = Math.max(largest, Math.abs(matrix[n]))
  for (let column = 0; column < size; column++) {
    let best = column
    for (let row = column + 1; row < size; row++)
      if (Math.abs(matrix[row * size + column]) > Math.abs(matrix[best * size + column])) best = row
    if (best !== column) {
      for (let n = column; n < size; n++) {
        const kept = matrix[column * size + n]
        matrix[column * size + n] = matrix[best * size + n]
        matrix[best * size + n] = kept
      }
      const kept = right[column]
      right[column] = right[best]
      right[best] = kept
    }
    // Two points in one place, or all on a line: one of the equations says nothing new, and its unknown stays 0.
    if (Math.abs(matrix[column * size + column]) < 1e-12 * largest) {
      matrix.fill(0, column * size + column, (column + 1) * size)
      matrix[column * size + column] = 1
      right[column] = 0
    }
    const pivot = 1 / matrix[column * size + column]
    for (let row = column + 1; row < size; row++) {
      const factor = matrix[row * size + column] * pivot
      if (factor === 0) continue
      for (let n = column + 1; n < size; n++) matrix[row * size + n] -= factor * matrix[column * size + n]
      right[row] -= factor * right[column]
    }
  }
  for (let row = size - 1; row >= 0; row--) {
    let sum = right[row]
    for (let n = row + 1; n < size; n++) sum -= matrix[row * size + n] * right[n]
    right[row] = sum / matrix[row * size + row]
  }
}
