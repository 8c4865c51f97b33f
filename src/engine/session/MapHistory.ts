import { createQueue } from '@/platform/queue'
import { sameParts } from '../document/sameParts'
import type { MapDocument } from '../document/types'
import type { DataStep, History } from '../session'

interface Place {
  document: MapDocument
  /** What led here, when it was a change of data. */
  step?: DataStep
  /** The next change takes its place. */
  isTrial?: boolean
}

/** The open map's past and future. The first place is the map as it was opened; step i leads to place i + 1. */
export class MapHistory implements History {
  #places: Place[] = []
  #at = -1
  /** Two quick taps on undo must not run through each other while data are being written. */
  readonly #inTurn = createQueue()
  readonly #leaving: (next: MapDocument) => void
  readonly #moved: () => void

  /** `leaving` is told before undo or redo leads to another document, `moved` afterwards. */
  constructor(leaving: (next: MapDocument) => void, moved: () => void) {
    this.#leaving = leaving
    this.#moved = moved
  }

  get document(): MapDocument | null {
    return this.#places[this.#at]?.document ?? null
  }

  get count(): number {
    return Math.max(this.#places.length - 1, 0)
  }

  get index(): number {
    return Math.max(this.#at - 1, -1)
  }

  /** Whether data were changed on the way here, and not taken back. */
  get hasData(): boolean {
    return this.#lastStep !== undefined
  }

  get #lastStep(): DataStep | undefined {
    return this.#places.findLast(({ step }, each) => each <= this.#at && step)?.step
  }

  start(document: MapDocument | null): void {
    this.#places = document ? [{ document }] : []
    this.#at = this.#places.length - 1
  }

  /** However many trials a finger makes on its way, they end up as one step, or as none when all is as before. */
  change(document: MapDocument, isTrial = false): void {
    const wasTrial = this.#places[this.#at]?.isTrial
    if (wasTrial) this.#at--
    const isBack = wasTrial && !isTrial && sameContent(this.#places[this.#at].document, document)
    this.#places.splice(this.#at + 1, Number.POSITIVE_INFINITY, ...(isBack ? [] : [{ document, isTrial }]))
    if (!isBack) this.#at++
  }

  add(step: DataStep): void {
    const { document } = this
    if (document) this.#places.splice(++this.#at, Number.POSITIVE_INFINITY, { document, step })
  }

  /** What a finger has tried out so far becomes a step of its own. False: it is one already. */
  settle(): boolean {
    const place = this.#places[this.#at]
    if (!place?.isTrial) return false
    this.#places[this.#at] = { ...place, isTrial: false }
    return true
  }

  /** Forgets the oldest steps, or the last ones that were undone. False for others: what follows builds on them. */
  remove(first: number, last = first): boolean {
    const isOldest = first === 0 && last >= first && last <= this.index
    const isLast = first > this.index && first <= last && last === this.count - 1
    if (isLast) this.#places.splice(first + 1)
    if (isOldest) this.#at -= this.#places.splice(0, last + 1).length
    return isOldest || isLast
  }

  /**
   * Changes what was never a step of the user's at all places, so that no undo takes it away. A step that leads to nothing
   * new any more is none.
   */
  rewrite(next: (document: MapDocument) => MapDocument): void {
    const places: Place[] = []
    let at = -1
    this.#places.forEach((place, index) => {
      const document = next(place.document)
      const before = places.at(-1)
      if (!before || place.step || place.isTrial || !sameContent(before.document, document))
        places.push({ ...place, document })
      if (index === this.#at) at = places.length - 1
    })
    this.#places = places
    this.#at = at
  }

  /**
   * Goes back to where the map had this content: at `from`, if that is such a place, else where it was so last. What
   * was tried out since is forgotten. False when data changed meanwhile.
   */
  backTo(document: MapDocument, from: MapDocument): boolean {
    const isSame = (place: Place, each: number) => each <= this.#at && sameContent(place.document, document)
    const dataChanged = this.#places.findLastIndex(({ step }, each) => each <= this.#at && step)
    const first = this.#places.findLastIndex((place, each) => place.document === from && isSame(place, each))
    const found = first < 0 ? this.#places.findLastIndex(isSame) : first
    if (found < 0 || found < dataChanged) return false
    if (found < this.#at) this.#places.splice(found + 1)
    this.#at = found
    const place = this.#places[found]
    this.#places[found] = { ...place, document: { ...place.document, view: document.view } }
    return true
  }

  undo(index?: number): Promise<boolean> {
    return this.#inTurn(() => {
      const to = index ?? this.index - 1
      return to < this.index && this.#goTo(to + 1)
    })
  }

  redo(index?: number): Promise<boolean> {
    return this.#inTurn(() => {
      const to = index ?? this.index + 1
      return to > this.index && this.#goTo(to + 1)
    })
  }

  clear(): void {
    const step = this.#lastStep
    this.start(this.document)
    // Nothing leads back over it, but the data stay changed.
    if (this.#places[0]) this.#places[0].step = step
  }

  async #goTo(wanted: number): Promise<boolean> {
    if (!this.#places[wanted]) return false
    const way = wanted - this.#at
    this.#leaving(this.#places[wanted].document)
    // Steps may have gone that lead to nothing new any more.
    const target = this.#at + way
    const places = this.#places
    try {
      // Another map may be opened, or a new step cut the future off, while data are being written.
      while (this.#places === places && places[target] && this.#at !== target) {
        if (target > this.#at) {
          await places[this.#at + 1].step?.redo()
          this.#at++
        } else {
          await places[this.#at].step?.undo()
          this.#at--
        }
      }
    } finally {
      this.#moved()
    }
    return this.#at === target
  }
}

/** Where a map was last looked at isn't part of what it says. */
export function sameContent(one: MapDocument, other: MapDocument): boolean {
  const place = { center: one.view.center, scale: one.view.scale }
  const compared = { ...other, view: { ...other.view, ...place } }
  return sameParts(compared, one) === one
}
