import { type CrowdsOfBlock, markedPlaces } from './crowds'

/** What found regions stand for, column by column. */
export class FoundCrowds {
  /** As squares, of the region or of those that it stands for on average. */
  readonly widths: Float32Array
  /** How many it stands for, with a mark for each: 0 for itself alone, less than 0 where they have no marks. */
  readonly numbers: Float32Array
  readonly starts: Uint32Array
  /** Those of each region one after the other, from where `starts` says. */
  marks: Uint8Array
  /** Of all together. */
  markCount = 0
  /** Regions counted one by one: who stands for each, and its mark in turn. */
  readonly #counted: number[] = []

  constructor(count: number) {
    this.widths = new Float32Array(count)
    this.numbers = new Float32Array(count)
    this.starts = new Uint32Array(count)
    this.marks = new Uint8Array(4 * count + 64)
  }

  /** Takes what the index tells of a region. */
  take(n: number, { width, number, bytes, start }: CrowdsOfBlock): void {
    this.widths[n] = width
    this.numbers[n] = number
    if (number <= 0) return
    this.#begin(n, number)
    for (let at = start; at < start + number; at++) this.marks[this.markCount++] = bytes[at]!
  }

  /** Counts a region among those that another one stands for, or itself. */
  count(speaker: number, mark: number, width: number): void {
    this.#counted.push(speaker, mark)
    this.numbers[speaker]!++
    this.widths[speaker]! += width ** 2
  }

  /** Sorts the counted regions by who stands for them. */
  finish(): void {
    const next = new Map<number, number>()
    for (let i = 0; i < this.#counted.length; i += 2) {
      const speaker = this.#counted[i]!
      let at = next.get(speaker)
      if (at === undefined) {
        const number = this.numbers[speaker]!
        this.widths[speaker] = Math.sqrt(this.widths[speaker]! / number)
        this.#begin(speaker, number)
        at = this.markCount
        this.markCount += number
      }
      this.marks[at] = this.#counted[i + 1]!
      next.set(speaker, at + 1)
    }
    for (const speaker of next.keys()) if (this.numbers[speaker] === 1) this.numbers[speaker] = 0
  }

  #begin(n: number, number: number): void {
    this.starts[n] = this.markCount
    if (this.markCount + number <= this.marks.length) return
    const larger = new Uint8Array(2 * (this.marks.length + number))
    larger.set(this.marks)
    this.marks = larger
  }
}

/** The mark of a place so far to the east and to the north in its cell, for both kinds of cells. */
const marks = markedPlaces.map((places) => {
  const found = new Uint8Array(256)
  for (let mark = 0; mark < 256; mark++)
    found[Math.floor(16 * places[2 * mark + 1]!) * 16 + Math.floor(16 * places[2 * mark]!)] = mark
  return found
})

export const markFor = (level: number, east: number, north: number) =>
  marks[level % 2]![Math.floor(16 * north) * 16 + Math.floor(16 * east)]!
