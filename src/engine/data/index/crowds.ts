/** What small regions cover together where one of them stands for the others of its cell. */
import { type Curve, cellOf, chance, finestLevel, sharedBy } from './curveOrder'

/** The regions among the objects of an index. */
interface Regions {
  /** 2 for regions. */
  shapes: Float64Array
  /** What each covers. */
  grounds: Float64Array
  /** The level from which on each is wider than a cell, and shown anyway. */
  widest: Uint8Array
}

/** Where more regions lie in a cell, it isn't told where each of them does. */
const mostMarks = 32
/**
 * So many regions tell whether the ground around them is closed, as that of parcels is. Among fewer, houses that just fit into a
 * cell would seem to be.
 */
const neighbourhood = 64
const closed = 0.8

/** Widths are kept in steps of a 16th of an octave below that of the cell. */
const widthByte = (width: number, cell: number) =>
  Math.max(0, Math.min(255, Math.round(-16 * Math.log2(width / cell))))
const widthShares = Float64Array.from({ length: 256 }, (_, byte) => 2 ** (-byte / 16))
/** Numbers without marks are kept in the upper half, in steps of an 8th of an octave. */
const numberByte = (number: number) => 128 + Math.max(0, Math.min(127, Math.round(8 * Math.log2(number))))
const numbers = Float64Array.from({ length: 128 }, (_, byte) => 2 ** (byte / 8))
const marksOf = (byte: number) => (byte < 128 ? byte : 0)

/** Bytes one after the other, as many as come. */
class Bytes {
  all = new Uint8Array(4096)
  length = 0

  add(byte: number): void {
    if (this.length === this.all.length) {
      const larger = new Uint8Array(2 * this.length)
      larger.set(this.all)
      this.all = larger
    }
    this.all[this.length++] = byte
  }
}

/**
 * Finds out who stands for whom, level by level. `levels` take the coarsest at which each region is needed. `rest` lets others
 * have their turn.
 */
export async function gatherCrowds(
  curve: Curve,
  { shapes, grounds, widest }: Regions,
  levels: Uint8Array,
  side: number,
  rest: () => Promise<void>,
): Promise<Crowds> {
  const { sorted, high, low } = curve
  const count = sorted.length
  const shared = new Uint8Array(count)
  const along = new Float64Array(count)
  const until = new Uint8Array(count)
  const ranks = new Float64Array(count)
  for (let i = 0; i < count; i++) {
    const place = sorted[i]!
    if (i > 0) shared[i] = sharedBy(curve, place, sorted[i - 1]!)
    if (shapes[place] !== 2) continue
    along[i] = grounds[place]!
    until[i] = levels[place] = widest[place]!
    // The larger a region, the likelier it speaks for its cell: so classes keep their shares of the ground.
    ranks[i] = -Math.log((chance(place) + 1) / 2 ** 32) / (along[i]! || Number.MIN_VALUE)
  }
  const speakers: number[] = []
  const starts: number[] = []
  const bytes = new Bytes()
  const evenly = new Float32Array(count)
  for (let level = 0, before = -1; level < finestLevel && speakers.length > before; level++) {
    await rest()
    before = speakers.length
    const cell = cellOf(level, side)
    const ground = cell.width * cell.height
    const width = Math.sqrt(ground)
    for (let from = 0, to = 0; from < count; from = to) {
      let [all, covered, number, speaker] = [0, 0, 0, -1]
      do {
        all += along[to]!
        if (until[to]! <= level) continue
        covered += along[to]!
        number++
        if (speaker < 0 || ranks[to]! < ranks[speaker]!) speaker = to
      } while (++to < count && shared[to]! >= level)
      if (number === 0) continue
      const place = sorted[speaker]!
      if (levels[place]! > level) levels[place] = level
      if (number >= neighbourhood) evenly.fill(all > closed * ground ? covered / ground : 0, from, to)
      if (number === 1) continue
      speakers.push(place)
      starts.push(bytes.length)
      bytes.add(widthByte(Math.sqrt(covered / number), width))
      // On closed ground it is chance how many middles lie in a cell: all of it is covered alike.
      const alike = (evenly[from]! * ground * number) / covered
      if (alike > 0 || number > mostMarks) {
        bytes.add(numberByte(alike || number))
        continue
      }
      bytes.add(number)
      for (let i = from; i < to; i++)
        if (until[i]! > level) bytes.add(markAt(high[sorted[i]!]!, low[sorted[i]!]!, level))
    }
  }
  starts.push(bytes.length)
  return new Crowds(grounds, speakers, starts, bytes.all)
}

/** The crowds of all regions, by who stands for them. */
export class Crowds {
  readonly #grounds: Float64Array
  /** Each with its width, its number and its marks, from the coarsest level on, and where each begins. */
  readonly #bytes: Uint8Array
  readonly #starts: number[]
  /** Those of a region go up to `ends[place]` among the sorted. */
  readonly #ends: Uint32Array
  readonly #told: Uint32Array

  constructor(grounds: Float64Array, speakers: number[], starts: number[], bytes: Uint8Array) {
    this.#grounds = grounds
    this.#bytes = bytes
    this.#starts = starts
    this.#ends = new Uint32Array(grounds.length)
    for (const place of speakers) this.#ends[place]!++
    for (let place = 1; place < grounds.length; place++) this.#ends[place]! += this.#ends[place - 1]!
    const next = new Uint32Array(grounds.length + 1)
    next.set(this.#ends, 1)
    this.#told = new Uint32Array(speakers.length)
    speakers.forEach((place, crowd) => {
      this.#told[next[place]!++] = crowd
    })
  }

  /** For each of these objects its width as a square, in four bytes; then for each the number of its crowds, and these. */
  of(places: Uint32Array): Uint8Array {
    const [ends, told, starts, all] = [this.#ends, this.#told, this.#starts, this.#bytes]
    const first = (place: number) => (place > 0 ? ends[place - 1]! : 0)
    let length = 5 * places.length
    for (const place of places)
      for (let n = first(place); n < ends[place]!; n++) length += starts[told[n]! + 1]! - starts[told[n]!]!
    const bytes = new Uint8Array(length)
    const widths = new Float32Array(bytes.buffer, 0, places.length)
    let at = 4 * places.length
    for (let i = 0; i < places.length; i++) {
      const place = places[i]!
      widths[i] = Math.sqrt(this.#grounds[place]!)
      bytes[at++] = ends[place]! - first(place)
      for (let n = first(place); n < ends[place]!; n++)
        for (let from = starts[told[n]!]!; from < starts[told[n]! + 1]!; from++) bytes[at++] = all[from]!
    }
    return bytes
  }
}

/** The crowds of one block at a level, read from the first region to the last. */
export class CrowdsOfBlock {
  readonly bytes: Uint8Array
  readonly #widths: Float32Array
  readonly #depth: number
  readonly #cell: number
  #next: number
  /** Of the region, or of those that it stands for on average. */
  width = 0
  /** How many these are: 0 for a region alone, less than 0 where nothing tells where they lie. */
  number = 0
  /** Where their marks begin. */
  start = 0

  /** `depth` says how many levels below their own the regions are looked at, in cells as large as squares of this width. */
  constructor(block: ArrayBuffer, count: number, depth: number, cell: number) {
    this.bytes = new Uint8Array(block)
    this.#widths = new Float32Array(block, 0, count)
    this.#depth = depth
    this.#cell = cell
    this.#next = 4 * count
  }

  read(i: number): void {
    const { bytes } = this
    this.width = this.#widths[i]!
    this.number = 0
    let at = this.#next + 1
    for (let depth = 0, crowds = bytes[this.#next]!; depth < crowds; depth++) {
      const number = bytes[at + 1]!
      const marks = marksOf(number)
      if (depth === this.#depth) {
        this.width = widthShares[bytes[at]!]! * this.#cell
        this.number = marks || -numbers[number & 127]!
        this.start = at + 2
      }
      at += 2 + marks
    }
    this.#next = at
  }
}

/** The next four steps of a way into smaller cells: where in its cell it leads, to a 16th both ways. */
function markAt(high: number, low: number, level: number): number {
  if (level <= 24) return (high >>> (24 - level)) & 255
  if (level < 32) return ((high << (level - 24)) | (low >>> (56 - level))) & 255
  return level <= 56 ? (low >>> (56 - level)) & 255 : (low << (level - 56)) & 255
}

/** By mark how far to the east and to the north in its cell it lies; the second for cells half as high as wide. */
export const markedPlaces = [0, 1].map((halved) =>
  Float64Array.from({ length: 512 }, (_, at) => {
    // Squares are halved from south to north first, the others from west to east.
    const first = (at & 1) === halved ? 6 : 7
    let sixteenth = 0
    for (let bit = first; bit >= 0; bit -= 2) sixteenth = 2 * sixteenth + ((at >>> (bit + 1)) & 1)
    return (sixteenth + 0.5) / 16
  }),
)
