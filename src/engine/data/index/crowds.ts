/** What regions cover where they are too small to be told apart, and one of them stands for the others of its cell. */
import { type CurveOrder, cellOf, finestLevel } from './curveOrder'

/** Regions of one cell, of which one is shown. */
export interface Crowd {
  /** Share of the ground that they cover: of the cell, or of its own box where a region stands for itself alone. */
  covered: number
  /** The same for the wider neighbourhood: 1 where regions touch each other. */
  around: number
  count: number
}

/** Regions from which on a cell tells how closed the ground is. */
const neighbourhood = 8

/** Shares and counts fit into a byte each, exactly enough for a tint. */
const shareByte = (share: number) => Math.round(255 * Math.sqrt(Math.min(1, share)))
const countByte = (count: number) => Math.min(255, Math.round(8 * Math.log2(count)))

/** Gathers for each object the crowds that it stands for: one for each level from its own on, until it is alone. */
export class Crowds {
  readonly #own: Uint8Array
  readonly #around: Uint8Array
  /** Where the crowds of each object end; they are as many as the levels on which it isn't alone. */
  readonly #ends: Uint32Array
  readonly #bytes: Uint8Array

  /** `areas` and `boxes` are those of the objects and of their boxes, `finest` the levels from which on they are shown anyway. */
  constructor(
    { sorted, shared, levels }: CurveOrder,
    areas: Float64Array,
    boxes: Float64Array,
    finest: Uint8Array,
    side: number,
  ) {
    const count = sorted.length
    this.#own = new Uint8Array(count)
    this.#around = new Uint8Array(count)
    const along = { areas: areas.slice(), finest: finest.slice(), levels: levels.slice() }
    sorted.forEach((place, i) => {
      this.#own[place] = boxes[place]! > 0 ? shareByte(areas[place]! / boxes[place]!) : 255
      along.areas[i] = areas[place]!
      along.finest[i] = finest[place]!
      along.levels[i] = levels[place]!
    })
    const around = new Uint8Array(count)
    const speakers: number[] = []
    const told: number[] = []
    for (let level = 0, before = -1; level < finestLevel && speakers.length > before; level++) {
      before = speakers.length
      const cell = cellOf(level, side)
      const ground = cell.width * cell.height
      for (let from = 0, to = 0; from < count; from = to) {
        let [all, covered, number, speaker] = [0, 0, 0, 0]
        do {
          all += along.areas[to]!
          if (along.finest[to]! > level) {
            covered += along.areas[to]!
            number++
            if (along.levels[to]! <= level) speaker = to
          }
        } while (++to < count && shared[to]! >= level)
        if (to - from >= neighbourhood) around.fill(shareByte(all / ground), from, to)
        if (number < 2) continue
        speakers.push(sorted[speaker]!)
        told.push(shareByte(covered / ground) | (countByte(number) << 8))
      }
    }
    sorted.forEach((place, i) => {
      this.#around[place] = around[i]!
    })
    this.#ends = new Uint32Array(count)
    for (const place of speakers) this.#ends[place]!++
    for (let place = 1; place < count; place++) this.#ends[place]! += this.#ends[place - 1]!
    this.#bytes = new Uint8Array(2 * speakers.length)
    const next = new Uint32Array(count)
    for (let place = 1; place < count; place++) next[place] = this.#ends[place - 1]!
    speakers.forEach((place, i) => {
      const at = 2 * next[place]!++
      this.#bytes[at] = told[i]! & 255
      this.#bytes[at + 1] = told[i]! >> 8
    })
  }

  /** Share of the ground that is covered around the regions, on average. */
  get closed(): number {
    return this.#around.reduce((sum, byte) => sum + (byte / 255) ** 2, 0) / this.#around.length
  }

  /** For each of these objects what it covers itself, its neighbourhood, the number of its crowds, and these. */
  of(places: Uint32Array): Uint8Array {
    const start = (place: number) => (place > 0 ? this.#ends[place - 1]! : 0)
    let length = 0
    for (const place of places) length += 3 + 2 * (this.#ends[place]! - start(place))
    const bytes = new Uint8Array(length)
    let at = 0
    for (const place of places) {
      const [from, to] = [start(place), this.#ends[place]!]
      bytes[at++] = this.#own[place]!
      bytes[at++] = this.#around[place]!
      bytes[at++] = to - from
      for (let n = 2 * from; n < 2 * to; n++) bytes[at++] = this.#bytes[n]!
    }
    return bytes
  }
}

export const afterCrowds = (bytes: Uint8Array, at: number) => at + 3 + 2 * bytes[at + 2]!

/** What the object whose bytes begin here stands for, so many levels after its own. */
export function crowdAt(bytes: Uint8Array, at: number, depth: number): Crowd {
  const isAlone = depth >= bytes[at + 2]!
  const place = isAlone ? at : at + 3 + 2 * depth
  return {
    covered: (bytes[place]! / 255) ** 2,
    around: (bytes[at + 1]! / 255) ** 2,
    count: isAlone ? 1 : 2 ** (bytes[place + 1]! / 8),
  }
}
